# The lot that expires first lies in the other deposit: who sells from the first one isn't given it.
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
today 07/01/2026
begin in emilia
make file a.txt: Codice|Descrizione|Unità di misura|Seconda unità|Che contiene|Gestione lotti|Prezzo di vendita;LATTE|Latte|PZ|CT|6|Sì|2
do take in: Articoli
choose Manutenzione > Impostazioni dell'azienda
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
press Salva
press Attiva
do shut
make file a.txt: Articolo|Deposito|Lotto|Scadenza|Quantità|Valore unitario;LATTE|01|L2|30/06/2026|12|1;LATTE|02|L1|31/03/2026|30|1
do take in: Movimenti di magazzino
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
pick Tipo: Scarico
fill Causale: VEN
fill Deposito: 01
fill-cell 1 Articolo: LATTE
fill-cell 1 Quantità: 14
keys Shift+F3
see lotti da correggere
fill-cell 1 U.m.: CT
fill-cell 1 Quantità: 2
keys Shift+F3
see lotto L2
fill Deposito: 02
fill-cell 1 Quantità: 3
press Lotti…
fill-cell 1 Lotto o matricola:
keys Ctrl+S
keys Shift+F3
see lotto L1
keys Ctrl+S
see Salvato
do shut
choose Magazzino > Lotti
see L1 31/03/2026 12
see L2 30/06/2026 12
