# 8 KG of ham are ordered, and weigh 7,65. Whoever says that it is all is asked once for all goods of the note, and the next evasion finds no 0,35 KG to deliver.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
begin in emilia
make file articoli.csv: Codice|Descrizione|UM|IVA|Prezzo di vendita;PROS|Prosciutto crudo|KG|10|19,9;MOZZ|Mozzarella|KG|4|8,5;VINO|Lambrusco|BT|22|4
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articoli.csv
press Importa
press Avvia
see Errori: 0
keys Return
do show: Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: PROS
fill-cell 1 Quantità: 8
fill-cell 2 Articolo: MOZZ
fill-cell 2 Quantità: 5
fill-cell 3 Articolo: VINO
fill-cell 3 Quantità: 12
keys F9 Return Escape
see Confermato
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Da ordine n.: 1
fill-cell 1 Quantità: 7,65
fill-cell 2 Quantità: 4,9
keys Ctrl+S
see Ordinati: 8 KG di PROS, 5 KG di MOZZ. Manca poco: è tutto, o ne consegnerai ancora?
press È tutto
see Salvat
do show: Ordini > Ordini clienti
row 1: Evaso
not see Evaso in parte

# The rest of the ham comes tomorrow after all
do show: Vendite > Documenti di vendita
open Da confermare
press Modifica
fill-cell 1 Quantità: 7,5
keys Ctrl+S
see Ordinati: 8 KG di PROS. Manca poco
press Ne manca ancora
see Salvat
do show: Ordini > Ordini clienti
see Evaso in parte
