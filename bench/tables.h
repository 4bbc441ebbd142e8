/*
 * Times the tables of references and children.
 */
#pragma once

void benchTables();
