# At New Year the machines in the shop are counted with their serial numbers. One of ours is out on trial, and a customer's own is here to be repaired: each number is there once, as before.
steps bring
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Movimenti di magazzino
    keys Ctrl+N
    pick Tipo: Carico
    fill Causale: #
steps machine
    fill-cell 1 Articolo: INV
    fill-cell 1 Quantità: 1
    to-cell 1 Quantità
    keys F3
    fill-cell 1 Lotto o matricola: #
    keys Ctrl+S Ctrl+S
    see Salvat
steps has one
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Lotti
    open #
    field Giacenza: 1
today 01/10/2026
begin in preset
make file articoli.txt: Codice|Descrizione|Gestione lotti|Prezzo di vendita;INV|Macchina per cucire|Sì|590
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articoli.txt
press Importa
press Avvia
see Errori: 0
keys Return
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Impostazioni dell'azienda
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
press Salva
press Attiva
do bring: INIZ
do machine: E1
do bring: INIZ
do machine: E2
do bring: TERE
do machine: X9
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
pick Tipo: Tra depositi
fill Causale: VIS
do machine: E2
quit

today 09/01/2027
start again PRESET
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
choose Magazzino > Lotti
do bring: INIZ
do machine: E1
do has one: E1
do has one: E2
do has one: X9
