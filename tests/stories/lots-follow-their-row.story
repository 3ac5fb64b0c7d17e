# What "Assegna lotti" gave follows the row: its quantity, unit, article, day and deposit, and an order that it turns out to be. No lot goes below zero, here or when the note is corrected tomorrow. A typed lot stays.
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
make file a.txt: Codice|Descrizione|UM|Seconda unità|Che contiene|IVA|Prezzo|A magazzino|Gestione lotti;GUA|Guanti nitrile|SC|CT|10|22|6,00|Sì|Sì;SIR|Siringhe|SC|CT|10|22|9,00|Sì|Sì
do take in: Articoli
choose Manutenzione > Impostazioni dell'azienda
press Archivio
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
press Salva
press Attiva
do shut
make file a.txt: Articolo|Deposito|Lotto|Scadenza|Quantità|Valore unitario;GUA|01|G1|31/03/2027|100|3,50;GUA|01|G2|31/12/2028|500|3,50;SIR|01|S1|10/10/2026|40|5;SIR|01|S2|31/12/2028|100|5;SIR|02|S3|31/12/2029|100|5
do take in: Movimenti di magazzino
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: GUA
fill-cell 1 Quantità: 40
fill-cell 1 U.m.: CT
keys F9 Return Escape
see Confermato
do shut

# Fifteen cartons were meant, as ordered
do note for: C00002
fill-cell 1 Articolo: GUA
fill-cell 1 Quantità: 15
press Assegna lotti
keys Ctrl+S
row 1: Ordinata: 15 CT
keys Return
see Salvat
do shut
choose Magazzino > Lotti
see GUA G1 31/03/2027 0
see GUA G2 31/12/2028 450
do shut

# The next day ten have left, and then twenty
quit
today 06/10/2026
start again EMILIA
choose Vendite > Documenti di vendita
keys End Return
press Modifica
to-cell 1 Quantità
see lotti G1, G2
fill-cell 1 Quantità: 10
to-cell 1 Quantità
see lotto G1
keys Ctrl+S
see Salvat
do shut
choose Magazzino > Lotti
see GUA G1 31/03/2027 0
see GUA G2 31/12/2028 500
do shut
choose Vendite > Documenti di vendita
keys End Return
press Modifica
fill-cell 1 Quantità: 20
to-cell 1 Quantità
see lotti G1, G2
keys Ctrl+S
see Salvat
do shut
choose Magazzino > Lotti
see GUA G1 31/03/2027 0
see GUA G2 31/12/2028 400
do shut

# Two rows share a lot, and a typed one keeps its own
do note for: C00001
press Riferimenti
fill Dal deposito: 01
press Righe
fill-cell 1 Articolo: SIR
fill-cell 1 Quantità: 30
fill-cell 2 Articolo: SIR
fill-cell 2 Quantità: 5
fill-cell 3 Articolo: SIR
fill-cell 3 Quantità: 2
press Lotti…
type s2
keys Return Ctrl+S
keys Shift+F3
see Righe con i loro lotti: 3.
fill-cell 2 Quantità: 2
fill-cell 2 U.m.: CT
to-cell 2 Quantità
see lotti S1, S2
fill-cell 3 Quantità: 4
to-cell 3 Quantità
see lotto S2

# Another day, deposit and article
fill Data: 11/10/2026
to-cell 1 Quantità
see lotto S2
fill Data: 06/10/2026
press Riferimenti
fill Dal deposito: 02
press Righe
to-cell 1 Quantità
see lotto S3
to-cell 3 Quantità
see lotto S2
press Riferimenti
fill Dal deposito: 01
press Righe
fill-cell 1 Articolo: GUA
fill-cell 1 Quantità: 7
to-cell 1 Quantità
see lotto G2
keys Ctrl+S
see Salvat
do shut
choose Magazzino > Lotti
see GUA G2 31/12/2028 393
see SIR S1 10/10/2026 30
see SIR S2 31/12/2028 86
see SIR S3 31/12/2029 100
do shut

# An unload's too
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
pick Tipo: Scarico
fill Causale: VEN
fill Deposito: 01
fill-cell 1 Articolo: SIR
fill-cell 1 Quantità: 10
keys Shift+F3
fill-cell 1 Quantità: 40
to-cell 1 Quantità
see lotti S1, S2
fill Deposito: 02
to-cell 1 Quantità
see lotto S3
fill Deposito:
fill Deposito: 01
to-cell 1 Quantità
see lotti S1, S2
keys Ctrl+S
see Salvat
do shut

# Who corrects a lot on its movement has named it
choose Magazzino > Movimenti dei lotti
keys End Return
press Modifica
fill-cell 1 Lotto o matricola: S2
fill-cell 1 Quantità: 30
keys Ctrl+S
see Salvat
do shut
choose Magazzino > Movimenti di magazzino
keys End Return
press Modifica
fill Deposito: 02
to-cell 1 Quantità
see lotti S2, S3
