# Nine sold on 30 December are loaded in January: the one that is left costs what it cost, not what all ten did.
today 30/12/2026
begin in counter
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: RAS
fill Descrizione: Rastrello
fill Unità di misura: PZ
fill Prezzo: 36
keys Ctrl+S
see Salvato
keys Escape
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill Tipo: FT
fill-cell 1 Articolo: RAS
fill-cell 1 Quantità: 9
keys F9 Return Return Escape
see Confermato
quit
today 04/01/2027
start again COUNTER
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
see Il nuovo esercizio è aperto
keys Return
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill-cell 1 Articolo: RAS
fill-cell 1 Quantità: 10
fill-cell 1 Valore unitario: 20
keys Ctrl+S
see Salvato
keys Escape
close
choose Magazzino > Stampe > Giacenze e valorizzazione
press Stampa
press Avvia
printed RAS | 20,00
not printed RAS | 200,00
