# Two welders of one customer, typed at two desks on one day: their serial numbers tell that it is no second delivery note of one sale.
today 07/09/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
steps machine
    fill-cell 1 Articolo: INV
    fill-cell 1 Quantità: 1
    press Lotti…
    type #
    keys Return
    fill-cell 1 Quantità: 1
    keys Ctrl+S
    keys Ctrl+S
begin in counter
choose Manutenzione > Impostazioni dell'azienda
press Archivio
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
press Salva
press Attiva
do show: Magazzino > Articoli
keys Ctrl+N
fill Codice: INV
fill Descrizione: Saldatrice
fill Unità di misura: PZ
fill Prezzo: 1450
pick Gestione lotti: Sì
keys Ctrl+S
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: INIZ
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 2
fill-cell 1 Valore unitario: 900
press Lotti…
type s101
keys Return
fill-cell 1 Quantità: 1
fill-cell 2 Lotto o matricola: S102
fill-cell 2 Quantità: 1
keys Ctrl+S
keys Ctrl+S
see Salvato
open the network
choose Archivi > Chiudi tutte le finestre
do sell
do machine: s101
see Salvato
at anna
start --client
press È la stessa
do sell
do machine: s102
see Salvato

# The same number again is the same sale.
choose Archivi > Chiudi tutte le finestre
do sell
do machine: s101
see Di questo cliente c'è già un DdT da confermare, dello stesso giorno e con la stessa merce
