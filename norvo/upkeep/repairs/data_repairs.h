// Old data that only earlier versions of the program could write, mended by a line of the menus. Nothing is
// posted; cards that somebody is changing are left out, and counted.
#pragma once

namespace norvo {

// The destination of a stock movement that is nobody's becomes its own customer or supplier.
void azzera_destini_sporchi_in_dbmv();
// Terms of delivery that are in no table are taken out of the stock movements.
void azzera_tip_cons_sporchi_in_dbmv();
// The job of every movement of the cost centres is taken out.
void azzera_dbmc_rbmm();
// The commission of every row of a sales document follows from its markup and its article's category.
void ricalcola_provvigioni_gosvard();
// Says whether the year before is open. No figure moves for it.
void force_esercizio(bool previous_year_is_open);
// Prints the rows of journal entries that lack their movement of the cost centres.
void analisi_mc_mancanti_fesqu();

}
