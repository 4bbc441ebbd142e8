/*
 * Times creating, opening, querying and saving projects with many models.
 */
#pragma once

void benchProjects();
