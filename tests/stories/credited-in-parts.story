# What is still to credit of an invoice is told apart by its words too, leaves with the title of its set, and is another customer's no more
# than the invoice.
today 31/03/2026
begin in counter
steps copy to
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    open FT 1
    keys Ctrl+D
    fill Tipo: #
steps issue
    keys F9 Return Return Escape
    see Confermato
choose Manutenzione > Impostazioni dell'azienda
pick Descrivi il kit sopra i suoi componenti: Sì
press Salva
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 150
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: Posa
fill-cell 2 Quantità: 1
fill-cell 2 Prezzo: 50
fill-cell 2 IVA: 22
fill-cell 3 Articolo: #
fill-cell 3 Descrizione: Trasporto
fill-cell 3 Quantità: 1
fill-cell 3 Prezzo: 50
fill-cell 3 IVA: 22
to-cell 4 Articolo
type BAR
keys Return Return
cell 4 Descrizione: Corredo per bar
press Riferimenti
fill Riferimento 1: Sig. Verdi
fill Riferimento 2: Cantiere Est
press Righe
do issue
do copy to: NC
press Riferimenti
field Riferimento 1: Sig. Verdi
field Riferimento 2: Fattura 1 del 31/03/2026
press Righe
fill Tipo: FT
press Riferimenti
field Riferimento 2: Cantiere Est
press Righe
fill Tipo: NC
to-cell 2 Articolo
keys Ctrl+E
do issue
do copy to: NC
cell 1 Descrizione: Posa
cell 2 Articolo:
fill Cliente: C00001
see MAC, prezzo da 150 a 190
keys Return
cell 1 Articolo: MAC
cell 3 Descrizione: Trasporto
cell 4 Descrizione: Corredo per bar
cell 6 Articolo: TAZ
not see Ciò che è già stato accreditato
fill Cliente: C00002
cell 1 Descrizione: Posa
cell 2 Articolo:
