# Milk is brought to the shop, and the transfer names no lot. What is sold there has its lots with one key as well: there were said to be none.
steps shut
    choose Archivi > Chiudi tutte le finestre
steps take in
    choose Manutenzione > Importa…
    pick Archivio: #
    file ~/a.txt
    press Importa
    press Avvia
    see Errori: 0
    keys Return
    do shut
steps sell in the shop
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: #
    press Riferimenti
    fill Dal deposito: 02
    press Righe
    fill-cell 1 Articolo: LATTE
today 07/01/2026
begin in emilia
make file a.txt: Codice|Descrizione|Unità di misura|Gestione lotti|Prezzo di vendita;LATTE|Latte|PZ|Sì|2
do take in: Articoli
choose Manutenzione > Impostazioni dell'azienda
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
press Salva
press Attiva
do shut
make file a.txt: Articolo|Deposito|Lotto|Scadenza|Quantità|Valore unitario;LATTE|01|L1|31/03/2026|30|1;LATTE|01|L2|30/06/2026|20|1
do take in: Movimenti di magazzino
choose Magazzino > Causali di magazzino
keys Ctrl+N
fill Codice: NEG
fill Descrizione: Al negozio
pick Movimento: Trasferimento tra depositi
pick Merce: Merce propria
fill Dal magazzino: 01
fill Dal deposito: 01
fill Al magazzino: 01
fill Al deposito: 02
keys Ctrl+S
see Salvat
do shut
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
pick Tipo: Tra depositi
fill Causale: NEG
fill-cell 1 Articolo: LATTE
fill-cell 1 Quantità: 12
keys Ctrl+S
see Salvat
do shut
do sell in the shop: C00002
fill-cell 1 Quantità: 7
keys Shift+F3
see Righe con i loro lotti: 1.
to-cell 1 Quantità
see lotto L1
keys Ctrl+S
see Salvat
do shut

# Five are left there
do sell in the shop: C00001
fill-cell 1 Quantità: 6
keys Shift+F3
see Righe per cui non bastano: 1.
fill-cell 1 Quantità: 5
keys Shift+F3
see Righe con i loro lotti: 1.
keys Ctrl+S
see Salvat
do shut
choose Magazzino > Lotti
see L1 31/03/2026 18
see L2 30/06/2026 20
