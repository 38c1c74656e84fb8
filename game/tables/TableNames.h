// Declares the row classes of all tables.
#pragma once

#define TABLE(table, isForScripts) struct table;
#define I(column)
#define F(column)
#define S(column)
#define B(column)
#define END(table)
#include "game/tables/tables.def"
