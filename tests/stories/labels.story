# Labels are set up and printed for articles; the lists of the warehouse show what there is.
today 31/03/2026
begin in moved
choose Manutenzione > Impostazioni delle etichette
field Carattere: pos_ALPHA_39
pick Formato: Grande
fill Colonne sul foglio: 7
see da 1 a 5 colonne
fill Colonne sul foglio: 99
press Salva
picture label-settings
close
choose Magazzino > Etichette degli articoli
pick Quante: Una per pezzo in giacenza
picture labels-panel
press Stampa
press Avvia
printed Macinacaffè | Tazzine
printed € 27,45
printed IVA 10
printed pages 3
picture of page labels
close
close

# What is sold by the metre says so.
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: TELA
fill Descrizione: Tela cerata
fill Unità di misura: MT
fill Prezzo: 12,40
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Etichette degli articoli
press Stampa
press Avvia
printed € 15,13 / MT
picture of page labels-by-metre
close
close

choose Magazzino > Disponibilità degli articoli
press Stampa
press Avvia
printed TAZ | Tazzine | 43,00 | 43,00 | 43,00 | 43,00
picture of page availability
close
close
choose Magazzino > Anagrafiche
press Stampa
press Avvia
printed TAZ | Tazzine | 22,50
picture of page article-list
close
pick Archivio: Fornitori
press Stampa
press Avvia
printed F00004
not printed C00001
close
close
quit
