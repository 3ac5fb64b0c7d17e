# Cups are paid with their assembly, and fetched with a note that names both: it is saved as one that brings the invoice's goods.
today 31/03/2026
steps sell
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 5
begin in counter
choose Vendite > Documenti di vendita
do sell: FT
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: Montaggio
fill-cell 2 Quantità: 1
fill-cell 2 Prezzo: 50
fill-cell 3 Articolo: #
fill-cell 3 Descrizione: Libretto
fill-cell 3 Quantità: 1
keys F9 Return Return Escape
see Confermato
do sell: DT
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: Montaggio
fill-cell 2 Quantità: 1
fill-cell 2 Prezzo: 50
fill-cell 3 Articolo: #
fill-cell 3 Descrizione: Libretto
fill-cell 3 Quantità: 1
keys Ctrl+S
row 1: Della fattura 1 TAZ (31/03/2026)
keys Return
see Salvato
field Causale:

# The answer was a slip, and the person leaves the next question: the note is as it was typed, and asks again.
do sell: FT
keys Ctrl+S
see Salvato
do sell: DT
fill-cell 1 IVA:
keys Ctrl+S
open Di una bozza di fattura
see ma non l'aliquota IVA
keys Escape
field Causale: VEN
press Cliente
field Da fatturare: Sì
press Righe
keys Ctrl+S
open Di una bozza di fattura
press Continua
see Salvato

# Once it is saved it goes on bringing the invoice's goods, though a later save is left.
press Modifica
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: Consegna
fill-cell 2 Quantità: 1
keys Ctrl+S
see ma non l'aliquota IVA
keys Escape
field Causale:

# Work that the invoice doesn't have gets a note of its own, which says what it is. An order's goods can't be here.
fill-cell 1 IVA: 22
fill-cell 2 Prezzo: 40
fill-cell 2 IVA: 22
keys Ctrl+S
see Oltre la fattura: Consegna. Norvo ne fa un documento a parte
keys Return
see Salvato
field Causale:
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Escape
see Confermato
close
choose Vendite > Documenti di vendita
open 31/03/2026 DT
press Modifica
fill Da ordine n.: 1
keys Return
cell 4 Articolo: MAC
keys Ctrl+S
see Togli la merce dell'ordine
keys Return Escape
press Abbandona

# Boxes that go and come back on one note count together.
press Modifica
fill-cell 1 Quantità: 8
fill-cell 4 Articolo: TAZ
fill-cell 4 Quantità: -3
keys Ctrl+S
see Salvato
field Causale:
