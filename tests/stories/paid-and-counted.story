# A stove with its serial number is paid now and fetched in January. Meanwhile it lies in the stock, also for who counts it.
today 20/12/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps lot
    to-cell 1 Quantità
    press Lotti…
    type #
    keys Return
    keys Ctrl+S
steps value on
    do show: Magazzino > Stampe > Giacenze e valorizzazione
    pick Stampa: Giacenze valorizzate
    fill Giacenze al: #
    press Stampa
    press Avvia
begin in counter
choose Manutenzione > Impostazioni dell'azienda
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
pick Il lotto deve esistere: Sì
pick Non scaricare più della sua giacenza: Sì
press Salva
press Attiva
do show: Magazzino > Articoli
keys Ctrl+N
fill Codice: STUFA
fill Descrizione: Stufa a pellet
fill Unità di misura: PZ
fill Prezzo: 1500
pick Gestione lotti: Sì
keys Ctrl+S
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: INIZ
fill-cell 1 Articolo: STUFA
fill-cell 1 Quantità: 2
fill-cell 1 Valore unitario: 900
to-cell 1 Quantità
press Lotti…
fill-cell 1 Lotto o matricola: S1
fill-cell 1 Quantità: 1
fill-cell 2 Lotto o matricola: S2
fill-cell 2 Quantità: 1
keys Ctrl+S
keys Ctrl+S
see Salvat
# Who sells so every week has a type for it.
do show: Vendite > Tipi di documento
open FT
keys Ctrl+D
fill Codice: FR
fill Descrizione: Fattura di merce da ritirare
fill Causale magazzino: RIT
keys Ctrl+S
see Salvat
do sell: FR
fill-cell 1 Articolo: STUFA
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 30
keys F9 Return Return Escape
see Da ritirare

# On 31 December all is still here: the books agree with the shelf.
quit
today 31/12/2026
start again COUNTER
choose Magazzino > Articoli
do show: Magazzino > Inventario fisico
pick Nei conteggi proponi la giacenza: Sì
press Conteggi
cell 2 Giacenza: 2
cell 3 Giacenza: 70
press Annulla
do value on: 31/12/2026
# The accountant needs to know what of it is already sold, also in the new year.
printed Di cui già fatturate, da ritirare | 1.170,00 | 1.170,00
picture of page paid-and-valued

# He fetches it in the new year, and its number leaves with him.
quit
today 11/01/2027
start again COUNTER
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
see nuovo esercizio
keys Return
choose Magazzino > Articoli
do sell: FR
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
keys F9
open Altra merce
keys Return Return Escape
see Da ritirare
do sell: DT
fill-cell 1 Articolo: STUFA
fill-cell 1 Quantità: 1
do lot: S1
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 35
keys Ctrl+S
row 1: Delle fatture 1 (2026), 1, da ritirare 1 STUFA, 35 TAZ
picture paid-in-two-years
keys Return
see Salvato
keys F9 Return Return Escape
see Confermato
do show: Magazzino > Lotti
row 1: STUFA S1 0
row 2: STUFA S2 1
do show: Magazzino > Articoli
open TAZ
press Depositi
cell 1 Quantità: 35
do show: Vendite > Documenti di vendita
not see Da ritirare
do value on: 31/12/2026
printed Di cui già fatturate, da ritirare | 1.170,00 | 1.170,00
do value on: 11/01/2027
not printed Di cui già fatturate
