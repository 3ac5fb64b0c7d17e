# Cups are paid that stay here until their customer fetches them: they are no longer free for the next one, and what lacks is bought. So are ordered ones, 50 of the 70.
today 07/09/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps cups
    do show: Magazzino > Articoli
    open TAZ
begin in counter
choose Magazzino > Articoli
do sell: FT
fill Causale: RIT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 15
to-cell 1 Quantità
field Impegnato: 65
field Disponibile: 5
keys F9 Return Return Escape
not see Da confermare
do cups
field Giacenza: 70
field Impegnato: 65
field Disponibile: 5

# A part is fetched: as many are available.
do sell: DT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 6
keys Ctrl+S
keys Return
see Salvato
to-cell 1 Quantità
field Impegnato: 59
field Disponibile: 5
do cups
field Giacenza: 64
field Impegnato: 59
field Disponibile: 5
do sell: FT
fill Causale: RIT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 8
keys Ctrl+S
open Altra merce
see Salvato
do show: Ordini > Proposta degli acquisti
pick Calcola da: Ordini clienti
press Proponi
press Avvia
printed TAZ
