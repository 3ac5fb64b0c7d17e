# A firm of the Union pays no Italian VAT for its VAT number alone: who invoices it without one is asked, and not again once the card has it.
today 31/03/2026
steps invoice
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: Gitarrenstudio
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
begin in counter
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Codice: C
fill Ragione sociale: Gitarrenstudio Linz
pick Nazione: Austria
press Condizioni
fill Aliquota IVA: N3.2
keys Ctrl+S
see Salvat
do invoice
keys F9
see manca la partita IVA
picture union-without-number
keys Escape
close
press Abbandona
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Gitarrenstudio
press Modifica
fill Partita IVA: U12345675
keys Ctrl+S
see Salvat
do invoice
keys Ctrl+S
see Salvato
not see manca la partita IVA
