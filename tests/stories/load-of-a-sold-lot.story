# A load whose butter is partly sold can be neither deleted nor brought below what has left. It says why, and where the butter went.
steps refused
    see La merce di un suo lotto è già uscita
    keys Return
today 31/03/2026
begin in emilia
choose Archivi > Clienti e fornitori
make file a.txt: Codice|Descrizione|Unità di misura|Gestione lotti|Prezzo di vendita;BURRO|Burro|PZ|Sì|3
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/a.txt
press Importa
press Avvia
see Errori: 0
keys Return
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Impostazioni dell'azienda
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
pick Non scaricare più della sua giacenza: Sì
press Salva
press Attiva
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00005
fill-cell 1 Articolo: BURRO
fill-cell 1 Quantità: 10
press Lotti…
type b1
keys Return Ctrl+S
fill-cell 1 Valore unitario: 2
keys Ctrl+S
see Salvato
keys Ctrl+2
fill Causale: VEN
fill Cliente/fornitore: C00001
fill-cell 1 Articolo: BURRO
fill-cell 1 Quantità: 8
press Assegna lotti
keys Ctrl+S
see Salvato
keys Escape
open ACQ
press Modifica
fill-cell 1 Quantità: 5
keys Ctrl+S
do refused
fill-cell 1 Quantità: 9
keys Ctrl+S
see Salvato
keys Escape
press Elimina
do refused
