# A firm moves in with two pallets of one lot, which its old program lists by the pallet. Both are there, and can be sold.
today 07/01/2026
begin in counter
steps take in
    choose Manutenzione > Importa…
    pick Archivio: #
    file ~/#.csv
    press Importa
steps shut
    keys Return
    choose Archivi > Chiudi tutte le finestre
make file Articoli.csv: Codice|Descrizione|UM|Gestione lotti|IVA|Costo|Prezzo;P1|Pasta pistacchio|SE|Sì|10|30|50;P4|Farina|SA|No|4|10|15
do take in: Articoli
press Avvia
do shut
choose Manutenzione > Impostazioni dell'azienda
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
pick Il lotto deve esistere: Sì
pick Non scaricare più della sua giacenza: Sì
press Salva
press Attiva
choose Archivi > Chiudi tutte le finestre
make file Movimenti di magazzino.csv: Articolo|Lotto|Scadenza|Quantità|Costo;P1|L0301|31/12/2026|5|30;P1|L0301|31/12/2026|5|30;P1|L0302|31/01/2027|4|30;P4|||9|10;P4|||9|10
do take in: Movimenti di magazzino
press Continua
press Avvia
see Errori: 1
do shut
choose Magazzino > Lotti
row 1: L0301
row 1: 10
row 2: 4
