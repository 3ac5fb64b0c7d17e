# A list keeps the prices that it was made with. Whoever changes those prices reads which lists stay behind.
today 20/03/2026
begin in counter
choose Vendite > Listini
keys Ctrl+N
fill Numero: 7
fill Descrizione: Negozi
pick Ricavati da: Prezzo di vendita
fill Variazione: -10
keys Ctrl+S
press Varia
press Avvia
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open MAC
press Modifica
fill Prezzo: 200
keys Ctrl+S
see Prezzi di prima nei listini: 7. Aprili e premi «Varia i prezzi».
picture list-left-behind
keys Escape
open TAZ
press Modifica
fill Prezzo: 25
keys Ctrl+S
see Salvato TAZ
choose Archivi > Chiudi tutte le finestre
choose Vendite > Listini
open Negozi
press Varia i prezzi…
press Varia
press Avvia
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
close
make file prices.txt: Codice|Prezzo di vendita;MAC|220
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/prices.txt
press Importa
press Avvia
see Schede importate: 1, Errori: 0
see Prezzi di prima nei listini: 7.
