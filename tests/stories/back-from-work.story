# Goods that were given out to be worked on come back: who loads them as a return or a purchase has them transferred, for they were never out of stock.
today 20/03/2026
steps transfer
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Movimenti di magazzino
    keys Ctrl+N
    pick Tipo: Tra depositi
    fill Causale: LAV
    fill Cliente/fornitore: F00004
steps load
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Movimenti di magazzino
    keys Ctrl+N
    fill Causale: #

# A customer who works for us, too, has two by a delivery note, and buys others from the shelf.
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: LAV
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Confermato
do load: RESC
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys Ctrl+S
row 1: Nostra, che torna MAC, nel deposito 04
keys Return Return Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato

# A supplier has one that a customer had returned. He sells us others, and more of the same.
do transfer
fill Dal deposito: 06
fill Al deposito: 04
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
do load: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
do load: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 10
keys Ctrl+S
see Salvato
do load: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F8
fill Riferimento: Perizia 12
press OK
press Altri dati
fill Data contabile: 19/03/2026
fill Destinazione: C00001
pick Modo di trasporto: Via aerea
fill Spese di trasporto: 15
keys Ctrl+S
keys Return
see Torna dal deposito 04 al 06: salva questo trasferimento
press Altri dati
field Data contabile: 19/03/2026
field Destinazione: C00001
field Modo di trasporto: Via aerea
field Spese di trasporto: 15,00
press Righe
fill-cell 1 Quantità: 1
keys F8
field Riferimento: Perizia 12
press Annulla
keys Escape
press Abbandona

# What was ordered from him is bought.
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 90
press Stampa
press Avvia
keys Return
close
do load: ACQ
fill Da ordine n.: 1
keys Ctrl+S
see Salvato

# Once it is back he sells us one like it.
do transfer
fill Dal deposito: 04
fill Al deposito: 06
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
do load: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see La stessa merce è già nel movimento
press Salva così
see Salvato

# He had cups when the books began: nobody knows from which deposit.
do load: INIZ
fill Cliente/fornitore: F00004
fill Deposito: 04
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
fill-cell 1 Valore unitario: 10
keys Ctrl+S
see Salvato
do load: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
keys Ctrl+S
keys Return
see dal 04.
