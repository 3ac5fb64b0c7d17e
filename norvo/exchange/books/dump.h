// The export of all books: every table of every company, as numbered files of JSON import commands in a dated
// folder beside the archive, with the index "tables.map". On a client the folder lies where his own files do.
//
// The index is written last: without it the folder isn't whole. Others may go on working; the end names what
// they changed.
#pragma once

#include "kt4/base/error.h"
#include "norvo/exchange/books/export.h"

enum class DatedBy { day_and_time, day };

// Refused to who is kept to one company, or may not open the cards of every archive. Its window asks first.
// How it ended has been told when it answers: 0, also after a stop, or the first failure.
Result dump_data_in_json(norvo::books::Export::Lots lots, DatedBy name);
