# A card with rows: 250 typed, one inserted, one removed, a wrong code refused at its cell, and none lost.
today 12/03/2026
start
keys Return
type Emilia Forniture
press Avanti
keys Return Return
type RIPARTI
keys Return Return Return Return Return
choose Contabilità > Centri di costo
keys Ctrl+N
fill Codice: N
fill Descrizione: Filiale nord
keys Ctrl+S
fill Codice: S
fill Descrizione: Filiale sud
keys Ctrl+S Escape
close

# Return leads from the head into the rows, and on through them.
choose Contabilità > Modelli di ripartizione
keys Ctrl+N
type sede
keys Return
type Spese della sede
keys Return
caret 1 Centro
type-rows 250: N | 0,4
caret 251 Centro
cell 250 Descrizione: Filiale nord
field Totale %: 100,00

# Up and Down keep the column.
to-cell 249 Percentuale
keys Up Up Down
caret 248 Percentuale
see Riga 248 · Filiale nord

to-cell 3 Centro
keys Ctrl+I
type X
keys Return
caret 3 Centro
see Nessuna voce “X” in
picture cost-split-refused
fill-cell 3 Centro: S
fill-cell 3 Percentuale: 1,4
field Totale %: 101,40
keys Ctrl+S
see Le percentuali devono dare 100
caret 251 Percentuale
keys Ctrl+E
field Totale %: 101,00

# A row without its centre is a gap: it isn't counted, nor stored.
fill-cell 1 Centro:
field Totale %: 100,60
fill-cell 3 Percentuale: 0,8
picture cost-split
keys Ctrl+S
see Salvato: Spese della sede
field Codice:
field Numero: 3
cell 1 Centro:
not see Filiale
kill

start again RIPARTI
choose Contabilità > Modelli di ripartizione
open SEDE
see Spese della sede
field Totale %: 100,00
cell 2 Descrizione: Filiale sud
cell 2 Percentuale: 0,80
cell 249 Centro: N
keys Down
caret 249 Centro
picture cost-split-viewed

# Modifica keeps the row that was looked at; the code of a stored template stays.
press Modifica
caret 249 Centro
fill-cell 249 Centro: S
keys Ctrl+S
cell 249 Descrizione: Filiale sud
keys Ctrl+N
cell 1 Centro:
not see Filiale
quit
