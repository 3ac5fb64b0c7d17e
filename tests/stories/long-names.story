# Two vintages of one wine, as the old program lists them, differ only behind the fortieth letter. The list to choose from tells them apart, and the import says how papers do
today 01/09/2026
begin in emilia
make file articoli.csv: Codice,Descrizione,Unità di misura,IVA,Prezzo,Costo;V31,Barbaresco Bricco Boschis Riserva Storica 2016,BT,22,62.48,39;V32,Barbaresco Bricco Boschis Riserva Storica 2019,BT,22,28.27,17;V33,Barbera d'Alba Superiore Vigna Bricco Grande 2020,BT,22,18,9;V34,Grappa,BT,22,18,9
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articoli.csv
press Importa
press Avvia
see Schede nuove: 4
see Descrizioni più lunghe del loro campo: 3. Il resto è in «Descrizione estesa». Senza il resto sono uguali fra loro: 2.
see scegli «Stampa le descrizioni aggiuntive»
picture long-names-import
keys Return
file ~/articoli.csv
press Importa
press Avvia
not see Descrizioni più lunghe
keys Return
close
choose Manutenzione > Impostazioni dell'azienda
press Documenti
pick Stampa le descrizioni aggiuntive: Sì
press Salva
choose Archivi > Chiudi tutte le finestre

# Whoever counts them has their whole names, on paper and where he types what he found
choose Magazzino > Inventario fisico
press Stampa
press Avvia
printed Storica 2019
close
press Conteggi
cell 2 Descrizione: Barbaresco Bricco Boschis Riserva Storica 2019
keys Escape
close

# Who types a name as the list shows it is led to its row, and as far as there is room he finds it
choose Magazzino > Articoli
type barbaresco bricco boschis riserva storica 2019
keys Return
field Codice: V32
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
to-cell 1 Articolo
type Barbaresco Bricco Boschis Riserva Stori
keys Return
row 1: V31 Storica 2016
row 2: V32 Storica 2019
picture long-names-choice
keys Down Return
type 6
keys Return
keys F9 Return
printed 28,27
printed Storica 2019
picture long-names
