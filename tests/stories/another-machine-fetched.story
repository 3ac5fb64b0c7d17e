# A paid machine is fetched, is faulty, and is exchanged on the same day: the other one has another serial number, and Norvo doesn't take it for the first.
today 07/09/2026
screen 1366 768
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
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

do sell: FT
fill Causale: RIT
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
not see Da confermare
do sell: DT
do machine: s101
row 1: Della fattura 1, da ritirare
keys Return
see Salvato
keys F9 Return Return Escape
not see Da confermare

# The same number again is the same machine.
do sell: DT
do machine: s101
row 1: Già nel DdT 1
keys Escape Escape
press Abbandona

do sell: DT
fill Causale: RESC
do machine: s101
keys Return
see Salvato
keys F9 Return Return Escape
do sell: DT
do machine: s102
not see Già nel
