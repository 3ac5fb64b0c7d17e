# Whose boxes make a piece cost parts of a cent reads what the closing stock makes of it, and where more decimals are chosen.
today 31/12/2026
begin in counter
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: VITE
fill Descrizione: Vite 3x20
fill Unità di misura: PZ
fill Seconda unità: CF
fill Che contiene: 100
fill IVA: 22
fill Conto vendite: 40.01.001
pick A magazzino: Sì
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: VITE
fill-cell 1 U.m.: CF
fill-cell 1 Quantità: 100
fill-cell 1 Valore unitario: 5,00
not see rimanenze
fill-cell 1 Valore unitario: 4,50
see Un PZ costa 0,045, e nelle rimanenze diventa 0,05. Più decimali: Manutenzione > Impostazioni dell'azienda, Archivio, "Dei prezzi in euro"
cell 1 Importo: 450,00
fill-cell 1 Importo: 500,00
not see rimanenze
fill-cell 1 Importo: 450,00
see Un PZ costa 0,045
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

choose Manutenzione > Impostazioni dell'azienda
press Archivio
fill Dei prezzi in euro: 3
press Salva
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: VITE
fill-cell 1 U.m.: CF
fill-cell 1 Quantità: 100
fill-cell 1 Valore unitario: 4,50
not see rimanenze
