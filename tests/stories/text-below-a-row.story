# Return goes past the text below an article to the next row, and the text that came with an article goes with it.
today 12/03/2026
begin in counter
choose Manutenzione > Impostazioni dell'azienda
press Documenti
pick Stampa le descrizioni aggiuntive: Sì
press Salva
choose Magazzino > Articoli
open MAC
press Modifica
press Altri dati
fill Descrizione estesa: Macine piatte da 64 mm
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
to-cell 1 Articolo
type TAZ
keys Return
type 2
keys F7
type Con il piattino
press OK
keys Return
type MAC
keys Return
type 1
keys Return
type ZUC
keys Return
type 3
keys Return
cell 2 Descrizione: Con il piattino
cell 3 Articolo: MAC
cell 4 Descrizione: Macine piatte da 64 mm
cell 5 Articolo: ZUC

# Another article was meant, and then it was the right one after all. What a person has written stays.
fill-cell 3 Articolo: TAZ
cell 4 Articolo: ZUC
fill-cell 3 Articolo: MAC
cell 4 Descrizione: Macine piatte da 64 mm
to-cell 3 Articolo
keys Ctrl+E
cell 3 Articolo: ZUC
fill-cell 1 Articolo: MAC
cell 2 Descrizione: Macine piatte da 64 mm
cell 3 Descrizione: Con il piattino
fill-cell 2 Descrizione: Macine coniche
to-cell 1 Articolo
keys Ctrl+E
cell 1 Descrizione: Macine coniche
keys Escape
press Abbandona

# A quote keeps codes that aren't on file, and a text isn't one of them.
choose Vendite > Preventivi
keys Ctrl+N
fill Cliente: C00002
to-cell 1 Articolo
type MAC
keys Return
type 1
keys Return
type TAZ
keys Return
cell 2 Descrizione: Macine piatte da 64 mm
cell 3 Articolo: TAZ
