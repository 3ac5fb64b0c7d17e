# As many chairs leave as come back, but nothing is exchanged: a used one is taken in at a price of its own, or the customer had it for nothing. The new one is sold at today's price. What is exchanged costs what it did, at the same VAT rate.
today 05/10/2026
steps type
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps issue
    keys F9 Return Return Escape
    see Confermato
begin in emilia
make file articoli.csv: Codice|Descrizione|UM|IVA|Prezzo|A magazzino;SED|Sedia|PZ|22|1200,00|Sì
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articoli.csv
press Importa
press Avvia
see Errori: 0
keys Return
do type: DT
fill-cell 1 Articolo: SED
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 0
keys F9 Return Return Return Escape
do type: DT
fill-cell 1 Articolo: SED
fill-cell 1 Quantità: -1
cell 1 Prezzo:
fill-cell 2 Articolo: SED
fill-cell 2 Quantità: 1
cell 2 Prezzo: 1200,00
keys Escape
press Abbandona

do type: FT
fill-cell 1 Articolo: SED
fill-cell 1 Quantità: 10
fill-cell 1 Prezzo: 1050
fill-cell 1 Sconto: 10
do issue
do type: DT
fill-cell 1 Articolo: SED
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: SED
fill-cell 2 Quantità: -1
cell 1 Prezzo: 1.050,00
see Riga 1: cambio, al prezzo di ciò che torna. Se è una vendita, scrivi il suo prezzo.
picture sold-as-exchange
fill-cell 2 Prezzo: 300
cell 1 Prezzo: 1.200,00
not see cambio
keys Escape
press Abbandona

# Two rows leave for one that comes back, and both are named.
do type: DT
fill-cell 1 Articolo: SED
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: SED
fill-cell 2 Quantità: 1
fill-cell 3 Articolo: SED
fill-cell 3 Quantità: -2
cell 1 Prezzo: 1.050,00
cell 2 Prezzo: 1.050,00
see Righe 1 e 2: cambio, al prezzo di ciò che torna. Se è una vendita, scrivi il suo prezzo.
keys Escape
press Abbandona

# Ten are exchanged, on two rows and with a discount. The price isn't today's, and another one can be typed.
do type: DT
fill-cell 1 Articolo: SED
fill-cell 1 Quantità: -4
fill-cell 2 Articolo: SED
fill-cell 2 Quantità: -6
fill-cell 3 Articolo: SED
fill-cell 3 Quantità: 10
cell 3 Prezzo: 1050,00
cell 3 Sconto: 10
field Totale:
see cambio, al prezzo di ciò che torna
fill-cell 3 Prezzo: 1000
cell 3 Prezzo: 1.000,00
keys Escape
press Abbandona

# Sold at a reduced rate, it is exchanged at that rate.
do type: FT
fill-cell 1 Articolo: SED
fill-cell 1 Quantità: 20
fill-cell 1 IVA: 4
do issue
do type: DT
fill-cell 1 Articolo: SED
fill-cell 1 Quantità: -20
fill-cell 2 Articolo: SED
fill-cell 2 Quantità: 20
cell 2 IVA: 4
field Totale:
fill-cell 2 Quantità: 21
cell 2 IVA: 22
fill-cell 2 IVA: 10
fill-cell 2 Quantità: 20
cell 2 IVA: 10
