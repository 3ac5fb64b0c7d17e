# A card with types, pages, rows and a foot that exists in two source files alone.
today 12/03/2026
begin in emilia
choose Magazzino > Visite
keys Ctrl+N

# Return passes what is seldom changed; in the empty row it ends the table.
type C00002
keys Return
caret 1 Articolo
type-rows 2: mac | 4 | 20
caret 3 Articolo
fill-cell 2 Prezzo: 22,5
to-cell 2 Quantità
keys Ctrl+Tab
caret 1 Lotto
type L7
picture one-more-card

# Pages keep what was typed; a table with a limit ends there.
press Trasferta
fill Luogo: Camogli
fill Compenso: 10
keys Ctrl+L
field Compenso: 19.363
keys Ctrl+L Ctrl+PageDown
type-rows 2: 01/04/2026 | 5
not see Camogli
picture one-more-card-page
keys Ctrl+S
see Salvato: Visite · N. 1
press Precedente
cell 2 Prezzo: 22,50
cell 1 Lotto:
to-cell 2 Articolo
cell 1 Lotto: L7
press Trasferta
field Luogo: Camogli

# A new card changes its type and keeps what both have, after a question when something would be lost.
press Nuovo
type C00001
keys Return
type-rows 1: mac | 4 | 20
keys Ctrl+2
press Annulla
see Articolo
keys Ctrl+2
press Cambia tipo
not see Articolo
field Cliente: C00001
fill Compenso: 3
picture one-more-card-type
keys Ctrl+1
focus Compenso
field Compenso: 3,00
press Righe
field Cliente: C00001
cell 1 Articolo:
press Annulla
press Abbandona
close

# A template fills new cards, rows too.
choose Modifica > Scheda modello…
see Scheda modello: Visite
fill Cliente: C00003
fill-cell 1 Articolo: TAZ
press Salva
keys Ctrl+N
choose Modifica > Riempi dal modello
field Cliente: C00003
cell 1 Articolo: TAZ
press Annulla
press Abbandona

# Notes wrap, and their button shows that there are some.
open C00002
press Note
type Una frase lunga, che non sta in una sola riga della finestra delle note e perciò deve andare a capo da sola, fra due parole, senza perdere nulla.
keys Return
type Poi un altro paragrafo.
see senza perdere nulla.
picture one-more-card-notes
keys Ctrl+S Ctrl+S
press Note •
see Poi un altro paragrafo.
keys Escape
press Chiudi
quit
