# Each delivery takes the empty crates along, now and then one more than it brings. Those are others each time.
steps deliver on
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    fill Data: #
    fill-cell 1 Articolo: CZ24
steps crates
    fill-cell 1 Quantità: #
steps empties
    fill-cell 2 Articolo: CZ24
    fill-cell 2 Quantità: #
steps save
    keys Ctrl+S
    see Salvat
    choose Archivi > Chiudi tutte le finestre
today 31/03/2026
begin in counter
make file articoli.csv: Codice,Descrizione,Unità di misura,IVA,Prezzo di vendita,A magazzino;CZ24,Cauzione cassa 24,PZ,N1,"4,20",No
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articoli.csv
press Importa
press Avvia
see importate: 1, Errori: 0
keys Return
close
do deliver on: 02/03/2026
do crates: 10
do save
do deliver on: 09/03/2026
do crates: 6
do empties: -7
do save
do deliver on: 16/03/2026
do crates: 5
do empties: -6
do save

# Who types the last one twice is asked.
do deliver on: 16/03/2026
do crates: 5
do empties: -6
keys Ctrl+S
see ha già reso CZ24: è nel DdT
