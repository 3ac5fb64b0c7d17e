# What an article costs makes its sale price by mark-up or catalogue, until somebody types another one: that stays, and who
# has changed the cost reads so.
steps all shut
    choose Archivi > Chiudi tutte le finestre
steps article
    do all shut
    choose Magazzino > Articoli
    open #
steps change
    do article: #
    press Modifica
    press Acquisto
today 20/02/2026
begin in stockroom
choose Magazzino > Categorie merceologiche
keys Ctrl+N
fill Codice: TA
fill Descrizione: Tavola
keys Ctrl+S
keys Ctrl+N Ctrl+2
fill Codice: TA01
fill Descrizione: Servizi
fill Ricarico: 50
keys Ctrl+S

# A price by mark-up follows the supplier that is chosen, and the cost that goes up; typed over, it stays.
do change: TAZ
field Prezzo di acquisto:
fill Prezzo di acquisto: 9
fill Ricarico: 100
keys Ctrl+S
see Il ricarico dà il prezzo di vendita: TAZ
picture sale-price-by-markup
do change: TAZ
press Fornitori…
fill-cell 2 Fornitore: F00005
fill-cell 2 Prezzo: 10,50
fill Fornitore attuale: 2
press OK
press Articolo
field Prezzo: 21,00
keys Ctrl+S
not see restano
do article: TAZ
press Modifica
fill Prezzo: 23
keys Ctrl+S
do change: TAZ
fill Prezzo di acquisto: 12
keys Ctrl+S
see Scritti a mano, restano i prezzi di vendita: TAZ 23,00 (non 24,00)
picture sale-price-stays

# So it does where a catalogue price comes, by hand or in a sheet, or a category with a mark-up.
do change: MAC
fill Prezzo di catalogo: 10
fill Suo sconto: 10
keys Ctrl+S
see restano i prezzi di vendita: MAC
do change: CAF
fill Prezzo di acquisto: 3
press Articolo
fill Categoria: TA01
keys Ctrl+S
see restano i prezzi di vendita: CAF
do all shut
make file p.txt: Codice|Prezzo di catalogo|Prezzo di acquisto;MAC|11|;CAF||4
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/p.txt
press Importa
press Avvia
press Togli i prezzi
see Errori: 0
see restano i prezzi di vendita: CAF
picture sale-prices-stay
keys Return

# Each price of a new article follows, and a catalogue that goes up raises it.
do all shut
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: NEW
fill Descrizione: Teiera
fill Unità di misura: PZ
fill Categoria: TA01
press Acquisto
fill Prezzo di catalogo: 30
fill Suo sconto: 10
press Articolo
field Prezzo: 40,50
press Acquisto
fill Ricarico: 
press Articolo
field Prezzo: 30,00
keys Ctrl+S
keys Ctrl+N
fill Codice: NEW2
fill Descrizione: Samovar
fill Unità di misura: PZ
fill Prezzo: 100
press Acquisto
fill Prezzo di acquisto: 40
fill Ricarico: 100
press Articolo
field Prezzo: 100,00
keys Ctrl+S
keys Escape
do article: MAC
keys Ctrl+D
fill Codice: MAC2
press Acquisto
fill Prezzo di acquisto: 50
fill Ricarico: 100
press Articolo
field Prezzo: 100,00
keys Ctrl+S
see Salvato MAC2
do all shut
choose Magazzino > Variazione dei prezzi
pick Prezzo: Di catalogo
fill Variazione: 10
press Varia
press Avvia
see restano i prezzi di vendita: MAC
picture sale-prices-stay-varied
keys Return
do article: NEW
field Prezzo: 33,00

# A mark-up that is refused leaves the typed price alone; a good one makes its own, also where prices are rounded now.
choose Manutenzione > Impostazioni dell'azienda
press Articoli
pick Il prezzo di vendita nasce: dal margine sul prezzo
pick Arrotonda i prezzi di vendita: Sì
fill Arrotonda a: 3
keys Ctrl+S
keys Escape
do change: MAC
fill Ricarico: 100
see deve restare sotto il 100%
fill Ricarico: 
press Articolo
field Prezzo: 190,00
press Acquisto
fill Ricarico: 50
press Articolo
field Prezzo: 24,00
