# Shift+F4 opens the card that a code stands for, also where cards are numbered and known by something else.
today 31/03/2026
begin in booked
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Causale: PAG
fill-cell 1 Conto dare: F00004
to-cell 1 Partita
keys Shift+F4
see F00004-26-214
keys Escape
close
fill-cell 1 Conto dare: C00002
fill-cell 1 Partita: 261/NC
to-cell 1 Partita
keys Shift+F4
see C00002-26-1/NC
keys Escape
close
press Annulla
press Abbandona
quit

begin in centred
choose Contabilità > Aggregazioni di centri di costo
keys Ctrl+N
fill Codice: TUTTO
fill-cell 1 Aggregazione: PIENO
keys Ctrl+S Escape
open TUTTO
press Modifica
to-cell 1 Aggregazione
keys Shift+F4
see Vendite con metà degli uffici
field Codice: PIENO
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Aggregazioni di centri di costo
keys Ctrl+N
fill Codice: CITTÀ
fill-cell 1 Aggregazione: PIENO
keys Ctrl+S Escape Ctrl+N
fill Codice: PAESE
fill-cell 1 Aggregazione: CITTÀ
keys Ctrl+S Escape
open PAESE
press Modifica
to-cell 1 Aggregazione
keys Shift+F4
field Codice: CITTÀ
quit

# A client doesn't wait for each of a customer's items.
begin in emilia
make file p.txt: Cliente/fornitore|Causale|Documento n.|Data documento|Imponibile|IVA
add lines p.txt 60: C00003|FVC|9#|15/11/2025|1000|220
choose Manutenzione > Importa…
pick Archivio: Partite
file ~/p.txt
press Importa
press Avvia
see Schede importate: 60
keys Return
close
open the network
at anna
start --client
press È la stessa
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Causale: PAG
fill-cell 1 Conto dare: C00003
fill-cell 1 Partita: 259060
to-cell 1 Partita
round trips 6: keys Shift+F4
see 9060
