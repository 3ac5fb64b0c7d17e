# Four more than the order had are of the next order. The save is refused for a neighbour's lots, and what leaves is still ten: there were four more with each save.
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
today 05/10/2026
begin in emilia
make file a.txt: Codice|Descrizione|UM|IVA|Prezzo|A magazzino|Gestione lotti;GUA|Guanti nitrile|SC|22|6,00|Sì|Sì;SIR|Siringhe|SC|22|9,00|Sì|Sì
do take in: Articoli
choose Manutenzione > Impostazioni dell'azienda
press Archivio
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
press Salva
press Attiva
do shut
make file a.txt: Articolo|Deposito|Lotto|Scadenza|Quantità|Valore unitario;GUA|01|G1|31/03/2027|12|3,50;GUA|01|G2|31/12/2028|500|3,50;SIR|01|S1|31/12/2028|100|5
do take in: Movimenti di magazzino
steps order six
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: GUA
    fill-cell 1 Quantità: 6
    keys F9 Return Escape
    see Confermato
    do shut
do order six
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill-cell 1 Articolo: GUA
fill-cell 1 Quantità: 6
keys Shift+F3
keys Ctrl+S
row 1: Ordinata, da consegnare
keys Return
see Salvat
do shut
do order six
choose Vendite > Documenti di vendita
keys End Return
press Modifica
fill-cell 1 Quantità: 10
fill-cell 2 Articolo: SIR
fill-cell 2 Quantità: 1
keys Ctrl+S
row 1: Ordinata, da consegnare
keys Return
see I lotti non corrispondono alla quantità
cell 1 Quantità: 6
cell 2 Quantità: 4
cell 3 Articolo: SIR
keys Return
keys Shift+F3
keys Ctrl+S
see Salvat
do shut
choose Magazzino > Lotti
see GUA G1 31/03/2027 2
see SIR S1 31/12/2028 99
do shut
