// All articles get new codes, and whatever names an article follows. No menu offers it: it is for a firm that
// changes how it makes its codes, once, with nobody else at work.
#pragma once

#include "kt4/base/error.h"

// Three letters of the producer's reference, and a number that runs on. The old code becomes the alternative
// one. All articles are changed, or none; "gen_cod_msg.txt" in the program's folder says which one failed.
Result generazione_nuovi_codici_mg();

// In every archive, the code that an article had becomes the one that it has now. Again all or nothing;
// "scambia_cod_msg.txt" lists codes that no article had.
Result scambia_i_codici_di_magazzino();
