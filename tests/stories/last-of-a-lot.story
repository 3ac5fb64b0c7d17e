# Two desks take the last of one lot: the second is told, and the same key gives him the next one.
steps sell
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: #
    fill-cell 1 Articolo: CAF
    fill-cell 1 Quantità: 5
    keys Shift+F3
today 31/03/2026
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 30
press Lotti…
fill-cell 1 Lotto o matricola: SOON
fill-cell 1 Quantità: 7
fill-cell 1 Scadenza: 30/04/2026
fill-cell 2 Lotto o matricola: LATE
fill-cell 2 Quantità: 13
fill-cell 2 Scadenza: 31/12/2026
fill-cell 3 Lotto o matricola: LAST
fill-cell 3 Quantità: 10
fill-cell 3 Scadenza: 31/12/2027
keys Ctrl+S Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
open the network
at anna
start --client
press È la stessa
do sell: C00001
see lotto SOON
at server
do sell: C00002
see lotto SOON
keys Ctrl+S
see Salvato
at anna
keys Ctrl+S
see del lotto SOON restano 2
keys Shift+F3
see lotti SOON, LATE
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

# Where more may leave of a lot than there is, who types it knows better. What the key gave is still only what is there.
at server
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Impostazioni dell'azienda
press Archivio
press Lotti
pick Non scaricare più della sua giacenza: No
press Salva
choose Archivi > Chiudi tutte le finestre
do sell: C00001
fill-cell 1 Quantità: 8
at anna
do sell: C00002
fill-cell 1 Quantità: 8
keys Ctrl+S
see Salvato
at server
keys Ctrl+S
see del lotto LATE restano 2
keys Shift+F3
see lotti LATE, LAST
keys Ctrl+S
see Salvato
at anna
quit
