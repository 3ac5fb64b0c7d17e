# A list may call its rates as people do.
today 07/09/2026
begin in counter
make file articoli.csv: Codice|Descrizione|UM|IVA|Prezzo di vendita;SEM1|Seme|KG|IVA 10|7;SEM2|Seme|KG|Iva 4%|7;SEM3|Seme|KG|22,00%|7
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articoli.csv
press Importa
press Avvia
see importate: 3, Errori: 0
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00001
fill-cell 1 Articolo: SEM1
fill-cell 1 Quantità: 1
cell 1 IVA: 10
fill-cell 2 Articolo: SEM2
fill-cell 2 Quantità: 1
cell 2 IVA: 4
fill-cell 3 Articolo: SEM3
fill-cell 3 Quantità: 1
cell 3 IVA: 22
