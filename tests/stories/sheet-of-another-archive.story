# An order of another archive was never here, though one with its number was deleted: it comes in unasked.
today 31/03/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 12
keys Ctrl+S
keys Escape
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Esporta…
pick Archivio: Ordini clienti
file ~/o.txt
press Esporta
press Avvia
see Schede esportate
keys Return
close
quit
begin in represented
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 12
keys Ctrl+S
keys Escape
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Down Up Delete
press Elimina
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Importa…
pick Archivio: Ordini clienti
file ~/o.txt
press Importa
press Avvia
see Errori: 0
not see eliminate qui nel frattempo
keys Escape
close
quit
