# A tailor's two machines are here to be repaired. She fetches one, and buys a new one on the same note: the serial numbers tell which is hers.
today 31/03/2026
screen 1366 768
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps machine
    fill-cell 1 Articolo: INV
    fill-cell 1 Quantità: 1
    do number: #
steps number
    to-cell 1 Quantità
    press Lotti…
    type #
    keys Return
    keys Ctrl+S
steps second number
    to-cell 2 Quantità
    press Lotti…
    type #
    keys Return
    keys Ctrl+S
steps bring
    do show: Magazzino > Movimenti di magazzino
    keys Ctrl+N
    fill Causale: TERE
    fill Cliente/fornitore: C00002
    do machine: #
    keys Ctrl+S
    see Salvato
steps type
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    do machine: #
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
fill Descrizione: Macchina per cucire
fill Unità di misura: PZ
fill Prezzo: 590
pick Gestione lotti: Sì
keys Ctrl+S
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: INIZ
do machine: e1
fill-cell 1 Valore unitario: 380
fill-cell 2 Articolo: INV
fill-cell 2 Quantità: 1
fill-cell 2 Valore unitario: 380
do second number: e2
keys Ctrl+S
see Salvat
do bring: x8
do bring: x9

do type: x9
fill-cell 2 Articolo: INV
fill-cell 2 Quantità: 1
do second number: e1
keys Ctrl+S
row 1: Sua, qui in riparazione INV
keys Return
see Da un altro deposito: 1 INV
keys Return
see Salvato
to-cell 1 Quantità
see lotto E1
cell 1 Prezzo: 590,00
press Successivo
to-cell 1 Quantità
see lotto X9
cell 1 Prezzo:

keys F9 Return Return Escape
see Confermato

# A new one alone is no question, and neither is it when the same machine comes in once more.
do bring: x9
do type: e2
keys Ctrl+S
see Salvato
keys Escape Delete
press Elimina
do type: x9
fill-cell 2 Articolo: INV
fill-cell 2 Quantità: 1
do second number: e2
keys Ctrl+S
row 1: Sua, qui in riparazione INV
keys Return Return
see Salvato
to-cell 1 Quantità
see lotto E2
