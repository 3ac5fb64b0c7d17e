# A clinic abroad got one bed when the dollar was at 1,25 and another at 1,00, and the month's invoice charged both at 1,10. Whichever comes back is credited at the rate that was charged.
today 05/10/2026
steps rate
    choose Archivi > Chiudi tutte le finestre
    choose Contabilità > Valute
    open Dollaro USA
    press Modifica
    fill Cambio in euro: #
    keys Ctrl+S
steps type
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: LET
    fill-cell 1 Quantità: 1
steps number
    press Lotti…
    type #
    keys Return Ctrl+S
begin in emilia
choose Manutenzione > Impostazioni dell'azienda
press Archivio
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
press Salva
press Attiva
choose Archivi > Chiudi tutte le finestre
make file articoli.csv: Codice|Descrizione|UM|IVA|Prezzo|A magazzino|Gestione lotti;LET|Letto ospedaliero|PZ|4|1200,00|Sì|Sì
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articoli.csv
press Importa
press Avvia
see Errori: 0
keys Return
choose Archivi > Chiudi tutte le finestre
make file giacenze.csv: Articolo|Lotto|Quantità|Valore unitario;LET|L1|1|800;LET|L2|1|800
choose Manutenzione > Importa…
pick Archivio: Movimenti di magazzino
file ~/giacenze.csv
press Importa
press Avvia
see Errori: 0
keys Return
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Gabbiano
press Modifica
press Condizioni
pick Raggruppa DdT: Sì
fill Valuta: US
press Salva
do rate: 1,25
do type: DT
fill-cell 1 Prezzo: 1100
do number: l1
keys F9 Return Return Escape
see Da fatturare
do rate: 1
do type: DT
fill-cell 1 Prezzo: 1000
do number: l2
keys F9 Return Return Escape
see Da fatturare
do rate: 1,1
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 05/10/2026
press Stampa
press Avvia
press Crea le fatture
keys Escape
do rate: 1,5
do type: NC
do number: l1
cell 1 Prezzo: 1100,00
press Cliente
field Cambio: 1,100000
field Totale: 1.144,00
keys Escape
press Abbandona

# So is what is copied from its delivery note.
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open 1.144,00 USD
keys Ctrl+D
fill Tipo: NC
press Cliente
field Cambio: 1,100000
keys Escape
press Abbandona

# Since then he pays in euro: 1.100 dollars were 1.000.
do type: NC
press Cliente
fill Valuta:
press Ricalcola
press Righe
do number: l1
to-cell 1 Quantità
cell 1 Prezzo: 1.000,00
