# Lots that "Assegna lotti" gave lie where the goods leave from, also after another reason in between. Those of goods that come back now are left alone.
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
make file a.txt: Articolo|Deposito|Lotto|Scadenza|Quantità|Valore unitario;GUA|01|G1|31/03/2027|12|3,50;GUA|02|G3|31/12/2029|50|3,50;GUA|01|G2|31/12/2028|500|3,50;SIR|01|S1|31/12/2028|100|5
do take in: Movimenti di magazzino
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
press Riferimenti
fill Dal deposito: 02
press Righe
fill-cell 1 Articolo: GUA
fill-cell 1 Quantità: 10
keys Shift+F3
to-cell 1 Quantità
see lotto G3
fill Causale: VIS
fill Causale: VEN
to-cell 1 Quantità
see lotto G3
press Riferimenti
fill Dal deposito: 01
press Righe
to-cell 1 Quantità
see lotto G1

# A credit note in between turns the row
fill-cell 2 Articolo: SIR
fill-cell 2 Quantità: -20
fill Tipo: NC
fill-cell 1 Quantità: 0
fill-cell 1 Quantità: -10
fill-cell 3 Articolo: SIR
fill-cell 3 Quantità: 1
fill Tipo: DT
to-cell 1 Quantità
see lotto G1
press Riferimenti
fill Dal deposito: 02
press Righe
to-cell 1 Quantità
see lotto G1
