# A lot lies in two deposits, and both are counted at New Year. What each of them has of it leaves from there, as before.
steps take in
    choose Archivi > Chiudi tutte le finestre
    choose Manutenzione > Importa…
    pick Archivio: #
    file ~/a.txt
    press Importa
    press Avvia
    see Errori: 0
    keys Return
    choose Archivi > Chiudi tutte le finestre
today 01/10/2026
begin in emilia
choose Archivi > Clienti e fornitori
make file a.txt: Codice|Descrizione|Unità di misura|Gestione lotti|Prezzo di vendita;LATTE|Latte|PZ|Sì|2
do take in: Articoli
choose Manutenzione > Impostazioni dell'azienda
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
press Salva
press Attiva
make file a.txt: Articolo|Deposito|Lotto|Scadenza|Quantità|Valore unitario;LATTE|01|L1|31/12/2027|20|1;LATTE|02|L1|31/12/2027|10|1
do take in: Movimenti di magazzino
quit

today 09/01/2027
start again EMILIA
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
choose Magazzino > Lotti
do take in: Movimenti di magazzino
choose Magazzino > Lotti
see L1 31/12/2027 30
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
pick Tipo: Scarico
fill Causale: VEN
fill Deposito: 01
fill-cell 1 Articolo: LATTE
fill-cell 1 Quantità: 25
keys Shift+F3
see Righe per cui non bastano: 1.
fill-cell 1 Quantità: 20
keys Shift+F3
see Righe con i loro lotti: 1.
keys Ctrl+S
see Salvato
