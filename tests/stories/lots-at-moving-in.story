# A firm moves in some days after New Year: its opening stock comes in by lots and can be sold, also once something else has moved.
steps take in
    choose Archivi > Chiudi tutte le finestre
    choose Manutenzione > Importa…
    pick Archivio: Movimenti di magazzino
    file ~/#.txt
    press Importa
    press Avvia
    see Schede importate: 1, Errori: 0, Warning: 0
    keys Return
    choose Archivi > Chiudi tutte le finestre
today 14/01/2026
begin in preset
make file articles.txt: Codice|Descrizione|Gestione lotti|Prezzo di vendita;SHAMPOO|Shampoo|Sì|14;CREMA|Crema|Sì|20;PETTINE|Pettine|No|3
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articles.txt
press Importa
press Avvia
see Errori: 0
keys Return
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Impostazioni dell'azienda
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
pick Il lotto deve esistere: Sì
pick Non scaricare più della sua giacenza: Sì
press Salva
press Attiva
make file shampoo.txt: Articolo|Lotto|Scadenza|Quantità|Valore unitario;SHAMPOO|V25|31/03/2027|60|5
do take in: shampoo
choose Manutenzione > Stato degli archivi
pick Pagina: Lotti
field In carico dal: 01/01/2026
field In scarico dal: 01/01/2026

# Who finds out later that the combs have lots gives them to the opening stock
make file combs.txt: Articolo|Quantità|Valore unitario;PETTINE|30|1
do take in: combs
choose Magazzino > Articoli
open PETTINE
press Modifica
keys Ctrl+Up
pick Gestione lotti: Sì
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
open 2 01/01/2026 Carico
press Modifica
to-cell 1 Quantità
keys F3
fill-cell 1 Lotto o matricola: P1
keys Ctrl+S Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

# The cream's lots are known as well, though lots began later
choose Manutenzione > Impostazioni dell'azienda
press Lotti
pick Gestisci i lotti nei carichi: No
press Salva
choose Manutenzione > Impostazioni dell'azienda
press Lotti
pick Gestisci i lotti nei carichi: Sì
press Salva
press Attiva
make file cream.txt: Articolo|Lotto|Scadenza|Quantità|Valore unitario;CREMA|K7|31/03/2027|12|8
do take in: cream
choose Manutenzione > Stato degli archivi
pick Pagina: Lotti
field In carico dal: 14/01/2026
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Codice: C00001
fill Ragione sociale: Salone Gemma
press Condizioni
fill Pagamento: BB30
keys Ctrl+S
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00001
fill-cell 1 Articolo: SHAMPOO
fill-cell 1 Quantità: 6
keys F3 F4 Return Ctrl+S
see lotto V25
fill-cell 2 Articolo: CREMA
fill-cell 2 Quantità: 6
keys F3 F4 Return Ctrl+S
see lotto K7
keys Ctrl+S
see Salvato
