# Helmets lie in two deposits, and each is counted lot by lot. The lots are corrected as they are in both together.
steps shut
    choose Archivi > Chiudi tutte le finestre
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Movimenti di magazzino
    file ~/#
    press Importa
steps counted
    do take in: conta.csv
    press Continua
    press Avvia
    see Errori: 0, Warning: 0
    keys Return
    do shut
steps correct the stock
    choose Magazzino > Inventario fisico
    pick Stampa: Differenze
    pick Registra le rettifiche: Sì
    press Stampa
    press Avvia
    press Registra
    see Articoli rettificati: 1.
    not see Scegli
    keys Return
today 07/01/2026
begin in preset
make file articoli.txt: Codice|Descrizione|Gestione lotti|Prezzo di vendita;ELMO|Elmetto|Sì|14;TUTA|Tuta|No|20
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articoli.txt
press Importa
press Avvia
see Errori: 0
keys Return
do shut
choose Manutenzione > Impostazioni dell'azienda
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
press Salva
press Attiva
make file giacenze.txt: Articolo|Deposito|Lotto|Scadenza|Quantità|Valore unitario;ELMO|01|L28|31/12/2028|12|7;ELMO|02|L29|30/06/2029|30|7;TUTA|01|||50|10
do take in: giacenze.txt
press Avvia
see Errori: 0
keys Return
do shut
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
pick Tipo: Scarico
fill Causale: RETS
fill-cell 1 Articolo: TUTA
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
do shut

# Two people count, and each brings a file
make file conta.csv: Articolo|Deposito|Lotto|Quantità;ELMO|01|L28|10
do counted
make file conta.csv: Articolo|Deposito|Lotto|Quantità;ELMO|02|L28|1;ELMO|02|L29|31
do counted
do correct the stock
printed Lotto L28 | 07/01/2026 | 12,00 | 11,00 | -1,00
printed Lotto L29 | 07/01/2026 | 30,00 | 31,00 | 1,00
do shut
choose Magazzino > Lotti
see L28 31/12/2028 11
see L29 30/06/2029 31
do shut

# Only the first is counted again. What isn't found there lies in the other one.
make file conta.csv: Articolo|Deposito|Lotto|Quantità;ELMO|01|L28|8
do counted
do correct the stock
do shut
choose Magazzino > Lotti
see L28 31/12/2028 9
see L29 30/06/2029 31
