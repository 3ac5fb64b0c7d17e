# Machines are invoiced by their serial numbers. The one that a delivery note has brought leaves the invoice, and of one on trial Norvo asks the number before it gets a document of its own. Without numbers the price tells which it is.
today 31/03/2026
screen 1366 768
steps type
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps number
    type #
    keys Return
    fill-cell 1 Quantità: 1
begin in counter
choose Manutenzione > Impostazioni dell'azienda
press Archivio
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
press Salva
press Attiva
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: INV
fill Descrizione: Saldatrice
fill Unità di misura: PZ
fill Prezzo: 1450
pick Gestione lotti: Sì
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: INIZ
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 3
fill-cell 1 Valore unitario: 900
press Lotti…
do number: s101
fill-cell 2 Lotto o matricola: S102
fill-cell 2 Quantità: 1
fill-cell 3 Lotto o matricola: S103
fill-cell 3 Quantità: 1
keys Ctrl+S
keys Ctrl+S
see Salvat

do type: DT
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 1
press Lotti…
do number: s103
keys Ctrl+S
keys F9 Return Return Escape
see Da fatturare
do type: FT
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 2
press Lotti…
do number: s102
fill-cell 2 Lotto o matricola: S103
fill-cell 2 Quantità: 1
keys Ctrl+S
keys Ctrl+S
row 1: Del DdT 1, da fatturare INV
keys Return Return
see Salvato
cell 1 Quantità: 1
to-cell 1 Quantità
see S102

do type: DT
fill Causale: VIS
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see DdT
do type: FT
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 6
keys Ctrl+S
open In prova da lui
see Lotti della riga

# Whoever leaves that question may have meant other goods: he can say so.
keys Escape
see Quantità
keys Ctrl+S
open In prova da lui
see Lotti della riga
do number: s101
keys Ctrl+S
see Da un altro deposito: 1 INV
keys Return
see Salvato
cell 1 Articolo: TAZ
press Successivo
cell 1 Articolo: INV
to-cell 1 Quantità
see S101

do type: DT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Da fatturare
do type: FT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
fill-cell 2 Prezzo: 150
keys Ctrl+S
row 1: Del DdT 3, da fatturare MAC
keys Return Return
see Salvato
cell 1 Prezzo: 150,00
