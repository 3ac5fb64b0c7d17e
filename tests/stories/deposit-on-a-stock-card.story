# Whoever types a new card for the deposit on crates leaves "A magazzino" as it is, and never loads any. The deposit is charged with the goods all the same, though only what is in stock may leave.
steps close
    choose Archivi > Chiudi tutte le finestre
today 31/03/2026
begin in counter
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: CZ24
fill Descrizione: Cauzione cassa 24
fill Unità di misura: PZ
fill IVA: N1
fill Prezzo: 5
field A magazzino: Sì
keys Ctrl+S
see Salvato
do close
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
choose Ordini > Evasione degli ordini
pick Genera documenti o movimenti: Sì
pick Nei limiti della giacenza: Sì
press Evadi
press Avvia
see Documenti creati: 1
keys Return
do close
choose Vendite > Documenti di vendita
open Gabbiano
cell 1 Quantità: 6
cell 2 Articolo: CZ24
cell 2 Quantità: 6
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
