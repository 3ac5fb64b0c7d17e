# The gardener's 15 % is on his plants. The deposit on the trolleys that they come on is no sale: he pays all of it, and gets as much back.
today 19/03/2026
steps new
    choose Archivi > Chiudi tutte le finestre
    choose #
    keys Ctrl+N
steps for
    fill Cliente: #
    fill Sconto: 15
steps plants and trolleys
    fill-cell 1 Articolo: ZUC
    fill-cell 1 Quantità: 10
    fill-cell 2 Articolo: CC
    fill-cell 2 Quantità: 4
begin in counter
make file articoli.csv: Codice,Descrizione,Unità di misura,IVA,Prezzo di vendita;CC,Cauzione carrello,PZ,N1,60
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articoli.csv
press Importa
press Avvia
see importate: 1, Errori: 0
keys Return
choose Magazzino > Articoli

# 260 less 39 with 10 % of VAT, and 240
do new: Vendite > Documenti di vendita
do for: C00002
do plants and trolleys
field Totale: 483,10
keys F9 Return
picture of page deposit-without-discount
keys Return Escape
see Confermato
field Totale: 483,10

# Copied into a credit note, and typed once his discount is another one
keys Ctrl+D
fill Tipo: NC
field Totale: 483,10
keys Escape
press Abbandona
do new: Vendite > Documenti di vendita
fill Tipo: NC
fill Cliente: C00002
fill Sconto: 20
fill-cell 1 Articolo: CC
fill-cell 1 Quantità: 4
field Totale: 240,00
keys Escape
press Abbandona

# By an order, its note and the month's invoice
do new: Ordini > Ordini clienti
do for: C00002
do plants and trolleys
field Totale: 483,10
keys F9 Return Escape
see Confermato
keys F6 Return
field Totale: 483,10
keys F9 Return Return Escape
see Da fatturare
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
press Avvia
printed Totale | 483,10 €
press Crea le fatture
keys Return

# The town's file says the same, row by row. Whoever types that VAT code says that it is no sale.
do new: Vendite > Documenti di vendita
do for: C00003
do plants and trolleys
press Cliente
fill Causale contabile: FVSP
keys F9 Return Return Escape
see Confermato
keys F11 Return
written IT*.xml: <PrezzoTotale>240.00<
written IT*.xml: <ImponibileImporto>240.00<
written IT*.xml: <ImponibileImporto>221.00<
keys Ctrl+N
do for: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
field Totale: 394,06
fill-cell 1 IVA: N1
field Totale: 380,00
fill-cell 1 IVA: 22
field Totale: 394,06
