# A customer and a supplier had the same number in the program before: the causal or the reason says who is meant. In one list the
# zeros were lost.
today 10/09/2026
begin in preset
make file clienti.csv: Codice,Ragione sociale;1,Bar Uno;2,Osteria Due;7,Hotel Sette
make file fornitori.csv: Codice,Ragione sociale;0001,Cantina Uno;0002,Poderi Due;0008,Frantoio Otto
make file articoli.csv: Codice,Descrizione,UM,IVA,Prezzo,Costo;B1,Barolo,BT,22,50,30
steps bring
    file ~/#.csv
    press Importa
    press Avvia
    see Errori: 0, Warning: 0
    keys Return
steps all closed
    choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Importa…
pick Archivio: Clienti e fornitori
do bring: clienti
do bring: fornitori
pick Archivio: Articoli
do bring: articoli
close
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: 2
see Poderi Due
to-cell 1 Articolo
type B1
keys Return
type 60
keys Return
keys F9 Return Escape Escape
do all closed

# What is bought comes from the supplier, and is what he was to bring
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: 2
see Poderi Due
fill-cell 1 Articolo: B1
fill-cell 1 Quantità: 60
keys Ctrl+S
see Ordinata Ordine 1 del 10/09/2026: 60 B1
keys Return
keys Ctrl+S
see Salvato

# A reason that is corrected is as good as one that was right at once: the customer's name stays in no load by a slip
keys Ctrl+N
fill Causale: RESC
fill Cliente/fornitore: 2
see Osteria Due
fill Causale: ACQ
fill-cell 1 Articolo: B1
fill-cell 1 Quantità: 6
keys Ctrl+S
see “Acquisto” riguarda un fornitore, ma Osteria Due è un cliente. Vuoi salvare ugualmente?
picture number-of-both
keys Return
focus Cliente/fornitore
type 2
keys Tab
see Poderi Due
keys Ctrl+S
see Salvato

# A customer may sell us something, too. Who has done so isn't asked about again
steps bought from the hotel
    keys Ctrl+N
    fill Causale: ACQ
    fill Cliente/fornitore: sette
    row 1: C00003 Hotel Sette
    keys Return
    fill-cell 1 Articolo: B1
    fill-cell 1 Quantità: #
    keys Ctrl+S
do bought from the hotel: 1
press Salva così
see Salvato
do bought from the hotel: 2
see Salvato

# Who isn't there yet is a supplier, though a customer is called so
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: osteria
row 1: C00002 Osteria Due
press Nuovo
field Codice: F00007
keys Escape Escape
press Abbandona

# What goes back goes to the supplier, what is sold to the customer; what is tried may be anybody's
keys Ctrl+N Ctrl+2
fill Causale: RESF
fill Cliente/fornitore: 2
see Poderi Due
fill Causale: VEN
fill Cliente/fornitore: 2
see Osteria Due
keys Escape
press Abbandona
keys Ctrl+N Ctrl+3
fill Causale: VIS
fill Cliente/fornitore: 2
row 1: C00002 Osteria Due
row 2: F00005 Poderi Due
keys Escape Escape
press Abbandona
do all closed
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: 2
see Osteria Due
fill Causale: RESF
fill-cell 1 Articolo: B1
fill-cell 1 Quantità: 6
keys Ctrl+S
see “Reso a fornitore” riguarda un fornitore, ma Osteria Due è un cliente
keys Return
fill Cliente: 2
see Poderi Due
keys Ctrl+S
see Salvato
do all closed

# In the journal a number is of whom the reason awaits, though accounts begin so
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Causale: FA
fill Cliente/fornitore: 2
see Poderi Due
fill Cliente/fornitore: 7
see Nessun fornitore “7”
keys Escape
press Abbandona
keys Ctrl+N Ctrl+1
fill Causale: INC
to-cell 1 Conto avere
type 2
keys Tab
cell 1 Conto avere: C00002
fill Causale: PAG
to-cell 1 Conto dare
type 2
keys Tab
cell 1 Conto dare: F00005
