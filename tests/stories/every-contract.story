# The file of each contract becomes orders. What the distributor has delivered of them comes in and leaves by his files.
today 31/03/2026
begin in counter
make file .local/share/norvo/EXCHANGE.CNF: consegne.accordo = GARA;contratto.reintegro.accordo = GARA;contratto.reintegro.articolo.3000 = TAZ;contratto.consumabili.prefisso = 00001000;contratto.xerox.articolo.P1210 = TAZ;contratto.generica.articolo.GENERICA = TAZ;contratto.generica.servizio.GENERICA = POSA;contratto.generica.cig = 123;contratto.generica.repertorio = R-4;contratto.vrt2009.articolo.kit = MAC, TAZ;contratto.mepa.articolo.STP_A = TAZ;contratto.mepa.servizio = POSA;contratto.postazioni.articolo.rit_dsk_dsp = TAZ
steps agree on
    add lines .local/share/norvo/EXCHANGE.CNF 1: contratto.#.cliente = C00001
    add lines .local/share/norvo/EXCHANGE.CNF 1: contratto.#.fornitore = F00004
    add lines .local/share/norvo/EXCHANGE.CNF 1: contratto.#.tipo_ordine = OC
    add lines .local/share/norvo/EXCHANGE.CNF 1: contratto.#.tipo_acquisto = OF
do agree on: reintegro
do agree on: consumabili
do agree on: xerox
do agree on: generica
do agree on: vrt2009
do agree on: mepa
do agree on: postazioni
choose Manutenzione > Impostazioni del programma
keys Ctrl+Up
press Assistenza
fill FLGS: 256
press Salva
choose Magazzino > Articoli
open Tazzine
press Modifica
press Altri dati
fill Codice alternativo: TONER
press Salva
choose Archivi > Clienti e fornitori
open Gabbiano
press Modifica
fill Codice alternativo: 000711
press Salva
choose Archivi > Chiudi tutte le finestre

steps passed on
    file ~/order.txt
    choose Ordini > #
    press Avvia
    printed Ordini clienti: 1. Ordini a fornitori: 1. Rifiutati: 0.
    close
make file order.txt: C00002||1
do passed on: Reintegri della banca…
do passed on: Reintegri della banca…
make file order.txt: C00002|2
do passed on: Stampanti del produttore…
do passed on: Contratto generico…
make file order.txt: <ORDERS05><IDOC><E1EDK01><BELNR>4500000001</BELNR></E1EDK01><E1EDP01><POSEX>10</POSEX><MENGE>12.000</MENGE><E1EDPA1><NAME3>000711</NAME3></E1EDPA1><E1EDP19><IDTNR>00001000TONER</IDTNR></E1EDP19></E1EDP01></IDOC></ORDERS05>
do passed on: Consumabili della banca (XML)…

steps in stock
    file ~/order.txt
    choose Ordini > #
    press Avvia
    printed Ordini clienti: 1. Ordini a fornitori: 0. Rifiutati: 0.
    close
make file order.txt: C00001|C00002|2
do in stock: Contratto pubblico 2009…
make file order.txt: C00002|2||||||||C00001
do in stock: Stampanti del mercato elettronico…
make file order.txt: C00002|||||||||3
do in stock: Postazioni della banca…

steps delivered
    file ~/goods.txt
    choose Vendite > #
    press Avvia
    printed Bolle registrate: 1. Già registrate: 0. Non registrate: 0.
    close
make records goods.txt: BOL 48 1, 54 5, 194 TONER, 215 000321, 221 20260330, 340 004242, 346 26TD
do delivered: Consegne del distributore…
make file goods.txt: BOLLA 000322|20260330|004243|2|x|5|TONER
do delivered: Le stesse da un file con tabulazioni…
choose Vendite > Documenti di vendita
row 1: 4242 Aurora
row 2: 4243 Aurora
quit
