# A lot was sold before the opening stock came in. It has its expiry date from there, like those that nobody had sold.
today 03/07/2026
begin in emilia
choose Manutenzione > Impostazioni dell'azienda
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
press Salva
press Attiva
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: SHAMPOO
fill Descrizione: Shampoo
pick Gestione lotti: Sì
keys Ctrl+S Escape
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
pick Tipo: Scarico
fill Causale: VEN
fill Cliente/fornitore: C00001
fill-cell 1 Articolo: SHAMPOO
fill-cell 1 Quantità: 5
to-cell 1 Quantità
keys F3
fill-cell 1 Lotto o matricola: V25
keys Ctrl+S Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre

make file giacenze.txt: Articolo|Lotto|Scadenza|Quantità|Valore unitario;SHAMPOO|V25|31/03/2027|60|5;SHAMPOO|V26|30/06/2027|10|5
choose Manutenzione > Importa…
pick Archivio: Movimenti di magazzino
file ~/giacenze.txt
press Importa
press Continua
press Avvia
see Errori: 0
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Lotti
see V25 31/03/2027 55
see V26 30/06/2027 10
