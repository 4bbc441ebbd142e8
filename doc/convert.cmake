# Converts the Markdown file PAGE with CONVERTER and writes it, inside frame.html, to OUTPUT.

cmake_minimum_required(VERSION 3.25)

execute_process(
    COMMAND ${CONVERTER} --extension table ${PAGE}
    OUTPUT_VARIABLE body
    COMMAND_ERROR_IS_FATAL ANY)

# The pages name each other by their sources, so that they can be read as Markdown, too.
string(REGEX MATCHALL "href=\"[a-z-]+\\.md" links "${body}")
foreach(link IN LISTS links)
    string(REPLACE "href=\"" "" target ${link})
    if(NOT EXISTS ${CMAKE_CURRENT_LIST_DIR}/${target})
        message(FATAL_ERROR "${PAGE} leads to ${target}, which does not exist.")
    endif()
endforeach()
string(REGEX REPLACE "(href=\"[a-z-]+)\\.md" "\\1.html" body "${body}")

string(REGEX MATCH "<h1>([^<]*)</h1>" heading "${body}")
set(title "${CMAKE_MATCH_1}")
configure_file(${CMAKE_CURRENT_LIST_DIR}/frame.html ${OUTPUT} @ONLY)
file(TOUCH ${OUTPUT})
