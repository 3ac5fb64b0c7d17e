# A list of e-mail addresses has only names, some spelt otherwise. No customer is doubled, nor renamed: who has another legal form is refused
# with the card that may be his.
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Clienti e fornitori
    file ~/#.csv
    press Importa
    press Avvia
today 12/01/2026
begin in preset
make file clienti.csv: Codice|Ragione sociale|Partita IVA;00005|Edil Müller 5|01334500038;00001|Costr. Niccolò 1|01334500061;00002|Rossi S.n.c.|;00003|Bianchi & C SNC|
do take in: clienti
see Schede nuove: 4, cambiate: 0
keys Return
make file posta clienti.csv: Ragione sociale|E-mail;Edil Müller 5 S.r.l.|a@b.it;COSTR. NICCOLO' 1|c@d.it;Rossi S.r.l.|e@f.it;Bianchi & C. S.n.c.|g@h.it
do take in: posta clienti
see Schede nuove: 1, cambiate: 2
see Errori: 1
press Chiudi
written *posta clienti.err: Edil Müller 5
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Niccolò
field Ragione sociale: Costr. Niccolò 1
field E-mail: c@d.it
