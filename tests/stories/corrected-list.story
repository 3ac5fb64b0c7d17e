# Unpaid invoices and bills come in from lists, and what tells them is corrected there: a number, a customer, a day, an
# amount. The list comes again, and nothing is owed, or asked for, twice.
steps bring
    choose Manutenzione > Importa…
    pick Archivio: #
    press Importa
    press Avvia

today 12/01/2026
begin in emilia
make file partite.csv: Cliente/fornitore,Causale,Documento n.,Data documento,Totale,Scadenza;F00004,FA,88,28/11/2025,"6157,30",31/01/2026;C00001,FV,88,28/11/2025,"1220,00",31/12/2025;C00001,FV,90,29/11/2025,"500,00",31/12/2025
file ~/partite.csv
do bring: Partite
see importate: 3, Errori: 0
keys Return
close
change file partite.csv: F00004,FA,88 => F00004,FA,98
change file partite.csv: C00001,FV,88 => C00002,FV,88
file ~/partite.csv
do bring: Partite
see non sono più nel file, che ne ha altre quasi uguali
picture corrected-list
keys Alt+E
see importate: 2, Errori: 0
see Righe di prima eliminate, perché corrette nel file: 2.
keys Return
close
choose Contabilità > Partite
rows 3
see 98
close

make file effetti.csv: Cliente,Scadenza,Fattura,Data,Importo;C00001,31/01/2026,412,28/11/2025,"270,30";C00001,31/01/2026,413,28/11/2025,"500,00"
file ~/effetti.csv
do bring: Effetti
see importate: 2, Errori: 0
keys Return
close
change file effetti.csv: 31/01/2026,412 => 28/02/2026,412
change file effetti.csv: 500,00 => 550,00
file ~/effetti.csv
do bring: Effetti
picture corrected-list-bills
keys Alt+E
see Righe di prima eliminate, perché corrette nel file: 2.
keys Return
close
choose Vendite > Effetti
rows 2
see 28/02/2026
see 550,00
choose Archivi > Chiudi tutte le finestre

# Somebody is at work on what the line had brought: it stays, and so does what he has typed.
choose Contabilità > Partite
open 90
press Modifica
fill Imponibile: 510
change file partite.csv: C00001,FV,90 => C00001,FV,92
file ~/partite.csv
do bring: Partite
see se le hai corrette, controlla che non conti due volte
see C00001 · 90 · 29/11/2025
keys Return
close
keys Ctrl+S
see Salvato
