# Cups are paid in September and fetched in October. Whoever writes an invoice then, as is proposed, is told that they are paid, and has a delivery note: nobody pays twice.
today 07/09/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: #
steps issue
    keys F9 Return Return Escape
    not see Da confermare
steps stock
    do show: Magazzino > Articoli
    open TAZ
    press Depositi
    cell 1 Quantità: #
begin in counter
choose Magazzino > Articoli
do stock: 70
do sell: 40
field Tipo: FT
fill Causale: RIT
do issue
quit
today 20/10/2026
start again COUNTER
choose Magazzino > Articoli
do sell: 15
field Tipo: FT
keys Ctrl+S
row 1: Della fattura 1, da ritirare 40 TAZ
picture paid-and-invoiced-at-the-fetch
keys Return
see Salvato
see Riga 1 · Tazzine · ancora da ritirare: 25
field Tipo: DT
field Causale: VEN
press Cliente
field Da fatturare: No
do issue
do stock: 55

# What else he buys stays on the invoice, and so does the work that it charges.
do sell: 30
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: Consegna al piano
fill-cell 2 Quantità: 1
fill-cell 2 Prezzo: 20
keys Ctrl+S
row 1: Della fattura 1, da ritirare 25 TAZ
keys Return
see Della fattura 1, da ritirare: 25 TAZ. Norvo ne fa un documento a parte, da confermare. Qui resta: 5 TAZ.
keys Return
see Salvato
field Tipo: FT
cell 1 Quantità: 5
do stock: 25
do show: Vendite > Documenti di vendita
picture paid-and-invoiced-at-the-fetch-2

# Who pays for more that he will fetch has mostly come for that.
do sell: 10
fill Causale: RIT
do issue
do sell: 4
fill Causale: RIT
keys Ctrl+S
row 1: Altra merce
row 2: Della fattura 2, da ritirare 10 TAZ
keys Return
see Salvato
field Tipo: FT
field Causale: RIT
do stock: 25

# If the save is refused, the card is again what was typed.
do sell: 5
press Cliente
fill Causale contabile: FVSP
press Righe
fill-cell 1 IVA:
keys Ctrl+S
row 1: Delle fatture 2, in bozza, da ritirare 14 TAZ
keys Return
see ma non l'aliquota IVA
keys Escape
field Tipo: FT
field Causale: VEN
press Cliente
field Causale contabile: FVSP
press Righe
fill-cell 1 IVA: 22
keys Ctrl+S
row 1: Delle fatture 2, in bozza, da ritirare 14 TAZ
keys Return
see Salvato
field Tipo: DT

# The next document is an invoice, as ever. What he was to pay for the delivery would be on none.
keys Ctrl+N
field Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
press Spese e acconti
fill Trasporto: 12
keys Ctrl+S
row 1: da ritirare
keys Return
see il suo DdT non si fattura: nemmeno le spese di 12,00
picture paid-and-invoiced-at-the-fetch-3
keys Return
see Salvato
field Tipo: DT
do stock: 18
