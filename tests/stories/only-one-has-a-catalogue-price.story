# Catalogue prices rise, and one article alone has any: nobody reads that all have changed.
today 31/03/2026
begin in moved
choose Magazzino > Articoli
open Tazz
press Modifica
press Acquisto
fill Prezzo di catalogo: 20
press Salva
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Variazione dei prezzi
pick Prezzo: Di catalogo
fill Variazione: 7
press Varia
press Avvia
see Prezzi variati: 1.
keys Return
close
quit
