# A firm without a ledger goes through a year's end: its invoices have their year's days and numbers, and each is collected once.
today 31/12/2026
begin in counter
choose Manutenzione > Impostazioni dell'azienda
keys Ctrl+Up
pick I documenti di vendita passano in contabilità: No
press Salva
keys Return Escape

# A wrong invoice is deleted and typed again: number and bills are those of the new one.
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill Tipo: FT
fill Data: 12/12/2026
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 40
keys F9
open Altra merce
keys Return
see Prende il suo numero definitivo
press Conferma
keys Escape
see Fattura 1
keys Escape
press Elimina
press Elimina
keys Ctrl+N
fill Cliente: C00001
fill Tipo: FT
fill Data: 12/12/2026
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 4
field Totale: 109,80
keys F9
open Altra merce
keys Return Return Escape
see Fattura 1
keys Ctrl+N
fill Cliente: C00002
fill Tipo: DT
fill Data: 20/12/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see DdT 1
choose Archivi > Chiudi tutte le finestre
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
fill Nostra banca: BANCA
file ~/riba.txt
press Stampa
press Avvia
press Segna
printed Totale degli effetti: 2 | 109,80
close
choose Archivi > Chiudi tutte le finestre

# What the bank has stays, and the question says so.
choose Vendite > Documenti di vendita
open FT
keys Escape
press Elimina
see I suoi effetti già in distinta, pagati o insoluti restano.
press Annulla
quit

# December's note is invoiced in January, among December's invoices.
today 07/01/2027
start again COUNTER
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
see Le giacenze continuano
keys Return
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 31/12/2026
press Stampa
see La data viene prima dell'esercizio in cui lavori
keys Return
fill Data delle fatture: 08/01/2027
press Stampa
see La data è nel futuro
keys Return
close
choose Archivi > Cambia esercizio
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 31/12/2026
press Stampa
press Avvia
not see contabilità
press Crea le fatture
see Fatture create: 1, fino alla n. 2
keys Return
quit
