# A gift is confirmed while gifts cost their VAT alone. Its note keeps that when it is corrected after they were set to show their amounts.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: OMAG
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 2
field Totale: 5,20
keys F9 Return Return Escape
see Confermato
keys Escape
choose Archivi > Chiudi tutte le finestre

choose Manutenzione > Impostazioni del programma
press Documenti
pick Gli omaggi mostrano i loro importi: Sì
press Salva
see Le impostazioni sono state salvate
choose Archivi > Chiudi tutte le finestre

choose Vendite > Documenti di vendita
open Gabbiano
press Modifica
fill-cell 1 Quantità: 3
field Totale: 7,80
keys Ctrl+S
see Salvato
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: OMAG
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 2
field Totale: 57,20
