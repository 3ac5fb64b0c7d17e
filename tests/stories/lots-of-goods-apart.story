# Some of what he fetches is paid, and the rest are cartons that he has ordered: these take all of the lot that was given to both, and the paid ones, which get a delivery note of their own, leave from the next.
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
steps note for
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: #
today 05/10/2026
begin in emilia
make file a.txt: Codice|Descrizione|UM|Seconda unità|Che contiene|IVA|Prezzo|A magazzino|Gestione lotti;GUA|Guanti nitrile|SC|CT|10|22|6,00|Sì|Sì
do take in: Articoli
choose Manutenzione > Impostazioni dell'azienda
press Archivio
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
press Salva
press Attiva
do shut
make file a.txt: Articolo|Deposito|Lotto|Scadenza|Quantità|Valore unitario;GUA|01|G1|31/03/2027|100|3,50;GUA|01|G2|31/12/2028|500|3,50
do take in: Movimenti di magazzino
do note for: C00002
fill Tipo: FT
fill Causale: RIT
fill-cell 1 Articolo: GUA
fill-cell 1 Quantità: 5
keys F9 Return Return Escape
do shut
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: GUA
fill-cell 1 Quantità: 40
fill-cell 1 U.m.: CT
keys F9 Return Escape
see Confermato
do shut
do note for: C00002
fill-cell 1 Articolo: GUA
fill-cell 1 Quantità: 17
keys Shift+F3
keys Ctrl+S
row 1: Della fattura 1
keys Return
see documento a parte
keys Return
row 1: Ordinata: 12 CT
keys Return
see Salvat
do shut
choose Magazzino > Lotti
see GUA G1 31/03/2027 0
see GUA G2 31/12/2028 475
