# Converts all NodeSet files of the folder NODESETS with one call of PROGRAM into the folder OUTPUT.

cmake_minimum_required(VERSION 3.25)

# The program writes each ".ua" beside its source, so it works on copies. It finds out by itself
# which model needs which.
set(work ${OUTPUT}.new)
file(REMOVE_RECURSE ${work})
file(GLOB nodesets ${NODESETS}/*.xml)
file(COPY ${nodesets} DESTINATION ${work})
file(GLOB copies ${work}/*.xml)

set(ENV{QT_QPA_PLATFORM} offscreen)
set(ENV{ASAN_OPTIONS} detect_leaks=0) # the loaded nodes go with the process
execute_process(
    COMMAND ${PROGRAM} -c ${copies}
    OUTPUT_VARIABLE output ERROR_VARIABLE output RESULT_VARIABLE result)
if(NOT result EQUAL 0)
    message(FATAL_ERROR "The official models were not converted (${result}):\n${output}")
endif()
foreach(file IN LISTS copies)
    string(REGEX REPLACE "\\.xml$" ".ua" model ${file})
    if(NOT EXISTS ${model})
        message(FATAL_ERROR "The program wrote no ${model}:\n${output}")
    endif()
endforeach()
file(REMOVE ${copies})

# What the last conversion made goes, and nothing else: people may have put models of their own there.
if(EXISTS ${OUTPUT}.txt)
    file(STRINGS ${OUTPUT}.txt former)
    list(TRANSFORM former PREPEND ${OUTPUT}/)
    file(REMOVE ${former})
endif()
file(GLOB models RELATIVE ${work} ${work}/*)
list(JOIN models "\n" names)
file(WRITE ${OUTPUT}.txt "${names}\n")
file(COPY ${work}/ DESTINATION ${OUTPUT})
file(REMOVE_RECURSE ${work})
