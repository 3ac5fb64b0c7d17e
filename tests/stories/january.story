# January with two years open: the new year begins with number 1, and the old one's papers still arrive.
today 31/12/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Data: 10/12/2026
fill Da ordine n.: 1
fill-cell 1 Quantità: 30
keys F9 Return Return Escape
keys Ctrl+N
fill Cliente: C00002
fill Tipo: FT
fill Data: 12/12/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
field Totale: 927,20
keys F9 Return Return Escape
see Fattura 1
quit

today 07/01/2027
start again COUNTER
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
see Le giacenze continuano
keys Return

# December's delivery is invoiced, and December's invoice paid
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 07/01/2027
press Stampa
see dell'esercizio prima
press Continua
press Avvia
see liquidazione al 31/12/2026
press Crea le fatture
see Fatture create: 1, fino alla n. 1
keys Return
printed DdT nr. 1 del 10/12/26
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
type 07/01/2027
keys Return
type INC
keys Return
type C00002
keys Return
type 261
keys Return
cell 1 Avere: 927,20
keys Ctrl+S
see Salvato
close
close
choose Archivi > Clienti e fornitori
open Hotel Gabbiano
press Contabilità
field Saldo di apertura: 927,20
field Avere: 927,20
field Saldo:
choose Archivi > Chiudi tutte le finestre

# Order 1 comes twice: the customer's own is meant
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 5
keys F9 Return Escape
see Ordine 1
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Da ordine n.: 1
cell 1 Articolo: ZUC
keys F9 Return Return Escape
see DdT 1
choose Archivi > Chiudi tutte le finestre

# What is still written in the old year has its dates and numbers
choose Vendite > Documenti di vendita
keys Home
press Elimina
see Altro esercizio: usa Archivi > Cambia esercizio
keys Return
close
choose Archivi > Cambia esercizio
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: NC
field Data: 31/12/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Nota di credito 1/NC
keys Ctrl+N
fill Cliente: C00001
fill Tipo: DT
fill Data: 3112
field Data: 31/12/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see DdT 2
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 31/12/2026
press Stampa
press Avvia
press Crea le fatture
see Fatture create: 1, fino alla n. 2. Documenti di trasporto fatturati: 1.
keys Return
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Libro giornale
field al: 31/12/2026
press Stampa
press Avvia
printed Totali progressivi | 927,20 | 927,20
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Stampa dei registri IVA
pick Registro: V1 Fatture di vendita
field Data dal: 01/01/2026
field al: 31/12/2026
close
choose Contabilità > Liquidazione IVA periodica
field Liquida fino al: 31/12/2026
press Stampa
press Avvia
printed IVA di fatture registrate il mese dopo, compresa | 211,65
printed IVA da versare | 378,85
choose Archivi > Chiudi tutte le finestre

# Nothing was bought in the year: the initial stock's cost is the last one
choose Magazzino > Aggiornamento del libro inventario
pick Stampa: Stampa e registra
press Stampa
press Avvia
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Rimanenze finali
pick Valutazione: Ultimo costo
pick Chiudi l'inventario e riporta le rimanenze: Sì
press Stampa
press Avvia
press Chiudi l'inventario
see Movimenti di riporto: 1
keys Return
printed Rimanenze finali 2026 | 1.080,00
choose Archivi > Chiudi tutte le finestre
choose Archivi > Cambia esercizio
choose Magazzino > Articoli
row 2: MAC 2
row 4: TAZ 40
row 5: ZUC 35
close
choose Contabilità > Bilancio civilistico
press Stampa
press Avvia
printed Verso clienti | 1.599 | 927
quit
