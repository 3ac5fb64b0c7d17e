# Who takes a lot back far from the server doesn't wait for each of the deliveries that it left by.
today 31/03/2026
steps deliver
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    fill-cell 1 Articolo: LET
    fill-cell 1 Quantità: #
    press Lotti…
    type l1
    keys Return Ctrl+S
    keys F9 Return Return Escape
    see Da fatturare
begin in emilia
choose Manutenzione > Impostazioni dell'azienda
press Archivio
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
press Salva
press Attiva
choose Archivi > Chiudi tutte le finestre
make file articoli.csv: Codice|Descrizione|UM|IVA|Prezzo|A magazzino|Gestione lotti;LET|Garza|PZ|4|12,00|Sì|Sì
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articoli.csv
press Importa
press Avvia
see Errori: 0
keys Return
choose Archivi > Chiudi tutte le finestre
make file giacenze.csv: Articolo|Lotto|Quantità|Valore unitario;LET|L1|100|8
choose Manutenzione > Importa…
pick Archivio: Movimenti di magazzino
file ~/giacenze.csv
press Importa
press Avvia
see Errori: 0
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
do deliver: 2
do deliver: 3
do deliver: 4
do deliver: 5
do deliver: 6
do deliver: 7
choose Archivi > Chiudi tutte le finestre
open the network
at anna
start --client
press È la stessa
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: NC
fill Cliente: C00002
fill-cell 1 Articolo: LET
fill-cell 1 Quantità: 1
press Lotti…
type l1
keys Return
round trips 2: keys Ctrl+S
