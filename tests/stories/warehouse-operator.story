# An operator runs the warehouse: he is told what to ship, and his answer becomes the delivery note that is invoiced.
today 31/03/2026
begin in counter
choose Manutenzione > Impostazioni del programma
keys Ctrl+Up
press Assistenza
fill FLG2: 16
press Salva
choose Magazzino > Articoli per l'operatore logistico
see logistico.depositante
keys Return
make file .local/share/norvo/EXCHANGE.CNF: logistico.depositante = DEPOS
choose Magazzino > Articoli per l'operatore logistico
see CAT0000001
picture operator-articles
keys Return
written lines CAT0000001: 4

choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 50
fill-cell 2 Articolo: ZUC
fill-cell 2 Quantità: 30
fill-cell 3 Articolo: POSA
fill-cell 3 Quantità: -1
fill-cell 3 Prezzo: 90
keys F9 Return Escape
see Confermato
keys Escape
close
choose Ordini > Evasione degli ordini
pick Genera documenti o movimenti: Sì
see anche se gliel'ha già chiesto
picture operator-pickings
press Evadi
press Avvia
see CUTR0000001
picture operator-pickings-written
keys Return
close
close
written lines CUTR0000001: 2
written CUTR0000001: DEPOS S  20263103 2
choose Vendite > Documenti di vendita
rows 0
close

# Of 50 cups 48 were there
make records SUTR31.txt: 20S 21 2, 113 77, 798 20260331, 841 0000003, 851 0012500, 868 0000250000, 973 00010, 978 TAZ, 1018 0000048000;20S 21 2, 113 77, 798 20260331, 973 00020, 978 ZUC, 1018 0000030000
file ~/SUTR31.txt
choose Magazzino > Consegne e arrivi dell'operatore logistico…
see resta
picture operator-deliveries
press Avvia
printed Bolle registrate: 1. Già registrate: 0. Non registrate: 0.
picture of page operator-deliveries-journal
close
make records SUTR32.txt: 20S 21 2, 113 77, 798 20260331, 973 00010, 978 TAZ, 1018 0000048000
file ~/SUTR32.txt
choose Magazzino > Consegne e arrivi dell'operatore logistico…
press Avvia
printed Bolle registrate: 0. Già registrate: 1. Non registrate: 0.
close
choose Vendite > Documenti di vendita
rows 1
open 77
field Numero: 77
cell 3 Quantità: -1
picture operator-delivery-note
close
close
choose Ordini > Ordini clienti
row 2: Evaso in parte
close
file ~/xyz.txt
make file xyz.txt: niente
choose Magazzino > Consegne e arrivi dell'operatore logistico…
see un nome che non è previsto
keys Return

# The supplier's catalogue is still taken beside it
choose Magazzino > Aggiornamenti del fornitore
see Norvo aggiorna gli articoli con i dati del fornitore.
picture operator-and-supplier
close

# What will come is announced from the order's card
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
fill-cell 1 Prezzo: 90
keys F9 Return Escape
see Confermato
press Trasmetti
see CETR0000001
keys Return
written CETR0000001: Emilia Forniture Srl
close
close
make records SETR1.txt: 10F 21 1, 113 B/12, 123 20260330, 973 00001, 978 MAC, 1018 0000004000
file ~/SETR1.txt
choose Magazzino > Consegne e arrivi dell'operatore logistico…
press Avvia
printed Bolle registrate: 1. Già registrate: 0. Non registrate: 0.
close
choose Ordini > Ordini a fornitori
row 1: Evaso
close
quit
