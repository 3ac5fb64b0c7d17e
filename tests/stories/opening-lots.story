# Lots count in the article's first unit. An opening stock may go without them, but who types them by the drum is asked.
today 31/03/2026
begin in counter
choose Manutenzione > Impostazioni dell'azienda
press Lotti
pick Gestisci i lotti nei carichi: Sì
press Salva
press Attiva
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: CLORO
fill Descrizione: Cloro liquido
fill Unità di misura: LT
fill Seconda unità: FU
fill Che contiene: 25
pick Gestione lotti: Sì
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: INIZ
fill-cell 1 Articolo: CLORO
fill-cell 1 U.m.: FU
fill-cell 1 Quantità: 20
to-cell 1 Quantità
press Lotti…
fill-cell 1 Lotto o matricola: A
fill-cell 1 Quantità: 20
keys Ctrl+S
keys Ctrl+S
see I lotti non sommano alla quantità
keys Escape
press Lotti…
fill-cell 1 Quantità: 500
keys Ctrl+S
keys Ctrl+S
see Salvat
