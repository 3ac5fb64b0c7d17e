# What a public office has ordered is invoiced with split payment, like its last invoice, also once it is confirmed.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00003
fill Tipo: FT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
press Cliente
fill Causale contabile: FVSP
keys F9 Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00003
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
keys F9 Return Escape
steps confirm with split payment
    fill-cell 1 Quantità: 1
    press Cliente
    field Causale contabile: FVSP
    keys F9 Return Return Escape
    press Cliente
    field Causale contabile: FVSP
    choose Archivi > Chiudi tutte le finestre
keys F6
press Evadi
fill Tipo: FT
do confirm with split payment
choose Ordini > Ordini clienti
open Valfonda
keys F6
press Evadi
fill Tipo: DT
do confirm with split payment
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00003
fill Tipo: FT
fill Da ordine n.: 1
do confirm with split payment
# Also where its card had no office code yet when it ordered.
steps type the office code
    choose Archivi > Clienti e fornitori
    open Valfonda
    press Modifica
do type the office code
fill Codice ufficio:
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00003
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Escape
choose Archivi > Chiudi tutte le finestre
do type the office code
fill Codice ufficio: UF7K2Q
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Da ordine n.: 2
do confirm with split payment
# A draft keeps it, whatever the office is invoiced meanwhile.
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00003
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
keys F9 Return Escape
keys F6
press Evadi
fill Tipo: FT
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00003
fill Tipo: FT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
press Cliente
fill Causale contabile: FV
keys Ctrl+S
open Altra merce
press Salva così
keys Escape
open 54,90
keys F9 Return Return Escape
press Cliente
field Causale contabile: FVSP
