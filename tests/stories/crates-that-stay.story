# Six of ten crates are in stock. The deposit is charged for those that leave, and the rest with the rest.
steps close
    choose Archivi > Chiudi tutte le finestre
steps evade
    choose Ordini > Evasione degli ordini
    pick Genera documenti o movimenti: Sì
    pick Nei limiti della giacenza: Sì
    press Evadi
    press Avvia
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
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 10
fill-cell 2 Articolo: CZ24
fill-cell 2 Quantità: 10
keys F9 Return Escape
see Confermato
do close
do evade
see Documenti creati: 1
keys Return
picture of page crates-that-stay
do close
choose Vendite > Documenti di vendita
open Gabbiano
press Modifica
cell 1 Quantità: 6
cell 2 Quantità: 6
keys Escape
do close
do evade
not see Documenti creati
keys Return
do close

# The same from the order's card
choose Manutenzione > Impostazioni dell'azienda
pick Evadi solo ciò che è in giacenza: Sì
press Salva
do close
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 100
fill-cell 2 Articolo: CZ24
fill-cell 2 Quantità: 100
keys F9 Return Escape
see Confermato
keys F6 Return
cell 1 Quantità: 70
cell 2 Quantità: 70
