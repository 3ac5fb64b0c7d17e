# A customer has an agreement for machines, and gets a second one for cups, from the same first of January. From then on neither holds by itself:
# who writes it hears that, since machines cost him 190 in place of 170.
steps shut
    choose Archivi > Chiudi tutte le finestre
steps contract
    keys Ctrl+N
    fill Codice: #
    fill Cliente: C00002
    fill Valido dal: 01/01/2026
    fill Valido al: 31/12/2026
today 10/02/2026
begin in counter
choose Vendite > Accordi quadro
do contract: MACCHINE
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 10
fill-cell 1 Vendita: 170
keys Ctrl+S
see Salvato
do contract: TAZZE
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 100
fill-cell 1 Vendita: 18
keys Ctrl+S
see Questo cliente ha già l'accordo automatico MACCHINE negli stessi giorni. Iniziano insieme, e nessuno dei due vale da sé
picture second-agreement
keys Return
fill Valido dal: 01/02/2026
keys Ctrl+S
see Da sé vale solo quello iniziato per ultimo
keys Return
fill Valido dal: 01/01/2027
fill Valido al: 31/12/2027
keys Ctrl+S
see Salvato
do shut

# One that wasn't renewed in time is why machines cost more from February on.
choose Vendite > Accordi quadro
keys Ctrl+N
fill Codice: GENNAIO
fill Cliente: C00001
fill Valido dal: 01/01/2026
fill Valido al: 31/01/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 10
fill-cell 1 Vendita: 150
keys Ctrl+S
see Salvato
do shut
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00001
see L'accordo quadro GENNAIO è finito il 31/01/2026
picture ended-agreement
fill-cell 1 Articolo: MAC
cell 1 Prezzo: 190,00
