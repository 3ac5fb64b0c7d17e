# Another program's list has neither the letters of a Slovenian's number nor his country. Its import says what to do,
# and so does his first invoice.
today 07/09/2026
steps invoice
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: #
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    keys Ctrl+S
begin in counter
make file clienti.csv: Codice|Ragione sociale|Indirizzo|CAP|Comune|Prov.|Partita IVA;0190|Vinarstvo Kras d.o.o.|Partizanska 3|6210|Sezana||50223054;0191|Cantina Bruni|Via Po 3|43121|Parma|PR|0146279035
choose Manutenzione > Importa…
pick Archivio: Clienti e fornitori
file ~/clienti.csv
press Importa
press Avvia
see Warning: 2
keys Return
written *.msg: Se è di un altro paese comincia con la sua sigla, come FR.
do invoice: vinarstvo
see forse non paga l'IVA italiana
picture country
press Salva così
see Salvato

# It isn't asked of who has a province, nor of who has the country.
do invoice: bruni
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Vinarstvo
press Modifica
pick Nazione: Slovenia
keys Ctrl+S
see Salvat
do invoice: vinarstvo
see scrivi N3.2 nelle righe
keys Escape
close
press Abbandona

# The draft that was saved as an Italian's is a sale within the Union by now.
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Vinarstvo
press Modifica
press Condizioni
fill Aliquota IVA: N3.2
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open Vinarstvo
press Modifica
see l'IVA proposta è cambiata
keys Return
press Cliente
field Intra UE: Sì
