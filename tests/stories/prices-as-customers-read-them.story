# Four decimals are for what needs them: a screw at 0,035. Whatever costs 129,90 is printed so, with its comma below the others.
today 12/03/2026
begin in counter
choose Manutenzione > Impostazioni dell'azienda
press Archivio
fill Dei prezzi in euro: 4
press Salva
choose Archivi > Chiudi tutte le finestre

choose Magazzino > Articoli
keys Ctrl+N
fill Codice: VITE
fill Descrizione: Vite zincata
fill Prezzo: 0,0355
keys Ctrl+S
see Salvat
keys Ctrl+N
fill Codice: RONDELLA
fill Descrizione: Rondella
fill Prezzo: 0,0033
keys Ctrl+S
see Salvat
keys Ctrl+N
fill Codice: TRAPANO
fill Descrizione: Trapano
fill Prezzo: 129,90
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre

choose Vendite > Listino prezzi
press Stampa
press Avvia
printed Vite zincata | 22,00 | 0,0355 | 0,0433
printed Rondella | 22,00 | 0,0033 | 0,004
printed Trapano | 22,00 | 129,90 | 158,48
close
close
choose Magazzino > Etichette degli articoli
press Stampa
press Avvia
printed € 0,004
printed € 0,0433
printed € 158,48
close
close

choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: TRAPANO
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: VITE
fill-cell 2 Quantità: 1000
keys F9 Return
printed Trapano | 1 | 129,90 | 129,90
printed Vite zincata | 1.000 | 0,0355 | 35,50
