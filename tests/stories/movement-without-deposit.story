# Who clears the deposit of a movement or a delivery note reads at that field that it is missing.
today 31/03/2026
begin in counter
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Deposito:
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 1 Valore unitario: 80
keys Ctrl+S
see Manca il deposito di arrivo
focus Deposito
fill Deposito: 01
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
press Riferimenti
fill Dal deposito:
press Righe
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys Ctrl+S
see Manca il deposito di partenza
focus Dal deposito
