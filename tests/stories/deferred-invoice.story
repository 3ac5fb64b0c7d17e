# Two delivery notes of one order become one invoice at the end of the month, and only once.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Data: 10/03/2026
fill Da ordine n.: 1
fill-cell 1 Quantità: 30
keys F9 Return Return Escape
keys Ctrl+N
fill Tipo: DT
fill Data: 23/03/2026
fill Da ordine n.: 1
fill-cell 1 Quantità: 15
keys Ctrl+S Escape
close

# The second one still has to be confirmed, which is said before anything is printed.
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 31/03/2026
press Stampa
see ancora da confermare
see 23/03/2026, Bar Aurora
picture deferred-invoicing-doubts
keys Return
close
choose Vendite > Documenti di vendita
open 23/03/2026
keys F9 Return Return Escape
close

choose Vendite > Fatturazione differita e stampa in serie
field Tipo di fattura: FT
fill Data delle fatture: 09/03/2026
press Stampa
see più recente della fattura. È il n. 1 del 10/03/2026, per Bar Aurora
keys Return
fill Data delle fatture: 31/03/2026
picture deferred-invoicing
press Stampa
press Avvia
see Vuoi creare la fattura stampata, n. 1?
press Crea le fatture
see Fatture create: 1, fino alla n. 1. Documenti di trasporto fatturati: 2.
keys Return
printed pages 1
printed DdT nr. 1 del 10/03/26
printed DdT nr. 2 del 23/03/26
printed IVA 22% | 911,25 | 200,48
printed IVA 10% | 780,00 | 78,00
printed 30/04/2026 | 984,87
printed 31/05/2026 | 984,86
printed Totale | 1.969,73 €
picture of page deferred-invoice-print
keys Escape
field Ultima fattura: 1
press Stampa
see Non c'è nessun documento di trasporto da fatturare
keys Return
close

choose Vendite > Documenti di vendita
open 1.969,73
see Fattura differita
cell 4 Descrizione: DdT nr. 2 del 23/03/26

# Its copy is for other goods, until these come back: a credit note names the notes that had brought them.
keys Ctrl+D
not see DdT nr.
fill Tipo: NC
cell 1 Descrizione: DdT nr. 1 del 10/03/26
cell 4 Descrizione: DdT nr. 2 del 23/03/26
fill Tipo: FT
not see DdT nr.
to-cell 1 Articolo
keys Ctrl+E
fill Tipo: NC
cell 1 Descrizione: DdT nr. 1 del 10/03/26
cell 3 Descrizione: DdT nr. 2 del 23/03/26
fill Cliente: C00002
keys Return
not see DdT nr.
fill Cliente: C00001
keys Return
cell 1 Descrizione: DdT nr. 1 del 10/03/26
keys Ctrl+S
see Salvato
keys Ctrl+D
not see DdT nr.
close
press Abbandona
open NC
close
press Elimina
press Elimina
open DT 1
press Modifica
to-cell 1 Prezzo
type 10
see si correggono con una nota di credito
close
close

# It has another number on paper. Its notes say so too, and it stays with their customer.
choose Vendite > Documenti di vendita
open 1.969,73
press Modifica
keys Ctrl+*
fill Cliente: C00002
see La fattura riunisce dei DdT di un altro cliente
fill Cliente: C00001
fill Numero: 5
keys Ctrl+S
see Cambiato solo nel documento: numero.
keys Return
see Salvato
close
open DT 1
see In fattura 5
close
close

# The list leaves the invoiced notes out, until it is asked for them; then it can delete all three.
choose Vendite > Elenco dei documenti
field Documenti: Tutti
picture document-listing
press Stampa
not see Importi in
keys Ctrl+L
see Importi in
keys Ctrl+L
press Avvia
printed Totale del documento | 1.969,73
not printed DT 1 del 10/03/2026 · C00001 · Bar Aurora
picture of page document-listing-print
keys Escape
pick Dettaglio: Solo i totali
pick Anche quelli già fatturati: Sì
pick Elimina gli altri documenti confermati e i DdT fatturati: Sì
press Stampa
see elimina per sempre
press Stampa ed elimina
press Avvia
see Documenti eliminati: 3.
keys Return
printed FT 5 | 31/03/2026 | Bar Aurora | 1.691,25 | 278,48 | 1.969,73
printed Totale | 3.382,50 | 556,96 | 3.939,46
