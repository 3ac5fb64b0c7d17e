# One machine is lent and another one is stolen. The inventory takes off the stolen one: the delivery note names the other.
today 07/01/2026
screen 1366 768
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
begin in emilia
choose Manutenzione > Impostazioni dell'azienda
press Archivio
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
press Salva
press Attiva
do show: Magazzino > Articoli
keys Ctrl+N
fill Codice: INV
fill Descrizione: Saldatrice
fill Unità di misura: PZ
fill Prezzo: 1450
pick Gestione lotti: Sì
keys Ctrl+S
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: INIZ
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 3
fill-cell 1 Valore unitario: 900
press Lotti…
type s101
keys Return
fill-cell 1 Quantità: 1
fill-cell 2 Lotto o matricola: S102
fill-cell 2 Quantità: 1
fill-cell 3 Lotto o matricola: S103
fill-cell 3 Quantità: 1
keys Ctrl+S
keys Ctrl+S
see Salvato
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: VIS
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 1
press Lotti…
type s102
keys Return
fill-cell 1 Quantità: 1
keys Ctrl+S
keys F9 Return Return Escape
see Confermato
make file conta.csv: Articolo|Lotto|Quantità;INV|S103|1
do show: Manutenzione > Importa…
pick Archivio: Movimenti di magazzino
file ~/conta.csv
press Importa
press Continua
press Avvia
see Errori: 0, Warning: 0
keys Return
do show: Magazzino > Inventario fisico
pick Stampa: Differenze
pick Registra le rettifiche: Sì
press Stampa
press Avvia
press Registra
see Articoli rettificati: 1.
keys Return
printed Lotto S101 | 07/01/2026 | 1,00 | 0,00 | -1,00
do show: Magazzino > Lotti
see S101 0
see S102 1

# The last one is at a workshop when the customer says that his has gone: his is taken off, for his deposit was counted.
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
pick Tipo: Tra depositi
fill Causale: LAV
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 1
press Lotti…
type s103
keys Return
fill-cell 1 Quantità: 1
keys Ctrl+S
keys Ctrl+S
see Salvato
make file conta.csv: Articolo|Deposito|Lotto|Quantità;INV|01|S103|0;INV|05|S102|0
do show: Manutenzione > Importa…
pick Archivio: Movimenti di magazzino
file ~/conta.csv
press Importa
press Continua
press Avvia
see Errori: 0, Warning: 0
keys Return
do show: Magazzino > Inventario fisico
pick Stampa: Differenze
pick Registra le rettifiche: Sì
press Stampa
press Avvia
press Registra
see Articoli rettificati: 1.
keys Return
printed Lotto S102 | 07/01/2026 | 1,00 | 0,00 | -1,00
do show: Magazzino > Lotti
see S102 0
see S103 1
