# The opening balances come in from the bookkeeper's sheet. She corrects an amount, and saves the sheet under another name.
steps bring
    choose Manutenzione > Importa…
    pick Archivio: Prima nota
    file ~/#.txt
    press Importa
    press Avvia

today 05/01/2026
begin in preset
make file apertura.txt: TYPE|MODT|MOCA;TYPE|RNDA|RNAV|RNID|RNIA;1|01/01/2026|APE;2|14.01.001|90.01.001|1000,00|1000,00;2|10.01.001|90.01.001|500,00|500,00;1|01/01/2026|APE;2|14.02.001|90.01.001|70,00|70,00
do bring: apertura
see importate: 2, Errori: 0
keys Return
close
make file apertura corretta.txt: TYPE|MODT|MOCA;TYPE|RNDA|RNAV|RNID|RNIA;1|01/01/2026|APE;2|14.01.001|90.01.001|1000,00|1000,00;2|10.01.001|90.01.001|600,00|600,00;1|01/01/2026|APE;2|14.02.001|90.01.001|70,00|70,00
do bring: apertura corretta
see quelle di prima conterebbero due volte (1)
picture corrected-opening
keys Alt+E
see Righe di prima eliminate, perché corrette nel file: 1.
press Chiudi
close
choose Contabilità > Bilancio di verifica
press Stampa
press Avvia
printed Banca | 1.000,00
