# The program before had categories of two letters, which are groups here: the import says at once what is wrong with nearly all articles.
today 12/03/2026
begin in counter
make file categorie.csv: Codice,Descrizione;BE,Bevande;AT,Attrezzi
make file articoli.csv: Codice,Descrizione,Categoria;X1,Caffè in grani,BE;X2,Tè verde,BE;X3,Filtro,AT;X4,Tazzina,QQ01;X5,Zucchero,
choose Manutenzione > Importa…
pick Archivio: Categorie merceologiche
file ~/categorie.csv
press Importa
press Avvia
see Schede importate: 2, Errori: 0
keys Return
pick Archivio: Articoli
file ~/articoli.csv
press Importa
press Avvia
see Schede importate: 1, Errori: 4
see Errori di questo tipo: 3.
see i primi due sono il suo gruppo, come CO per CO01. (Campo: Categoria)
