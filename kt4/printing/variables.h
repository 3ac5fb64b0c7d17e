// The variables that the scripts of a layout compute with: ten figures for each page and ten for the whole
// print, four texts, a count of rows and the spacing of characters.
#pragma once

#include "kt4/printing/session.h"

namespace printing {

void clear_session_variables();
void clear_page_variables();
int character_spacing();

// It also reads and writes the records of the layout's bands; `module` is the one being printed.
void run_print_script(PrintSession& session, Module& module, std::string_view script);

}

// '__S0' to '__S3'; the text is in the program's characters.
Result PMSetSessionString(Code variable, std::string_view text);
