# The program before writes its customers' sites into a list of their own, by their codes, and whom to ask for into another. Both come onto
# the cards: they don't rename anybody.
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Clienti e fornitori
    file ~/#.csv
    press Importa
steps customer
    choose Archivi > Chiudi tutte le finestre
    choose Archivi > Clienti e fornitori
    open #
today 12/01/2026
begin in preset
make file clienti.csv: Codice|Ragione sociale|Indirizzo|CAP|Città|Prov.|Partita IVA;00003|F.lli Berti|Via Roma 3|22063|Cantù|CO|01334500038;00006|Costruzioni Pegorer|Via Roma 6|33100|Udine|UD|01334500061;00007|Fonderie Sala|Via Roma 7|25100|Brescia|BS|01334500079
do take in: clienti
press Avvia
see Schede nuove: 3, cambiate: 0
keys Return

make file indirizzi.csv: Codice cliente|Ragione sociale|Indirizzo|CAP|Città|Prov.|Telefono;00003|F.lli Berti|Via Roma 3|22063|Cantù|CO|;00003|Cantiere Müller|Via del Lavoro 3|33010|Tavagnacco|UD|;6|Cantiere Zanella|Via del Lavoro 6|33010|Tavagnacco|UD|333 1;00006|Magazzino|Via Po 1|33010|Tavagnacco|UD|;00006|Ufficio|Via Po 2|33010|Tavagnacco|UD|;00009|Nessuno|Via Po 3|33010|Tavagnacco|UD|
do take in: indirizzi
see F.lli Berti: Cantiere Müller, Via del Lavoro 3, Tavagnacco
picture listed-sites
press Destinazioni
see Telefono
press Importa le altre
press Avvia
see Schede importate: 2, Errori: 3, Warning: 0
see Schede nuove: 0, cambiate: 2
press Chiudi
written *indirizzi.err: ha già una destinazione
do customer: Berti
field Ragione sociale: F.lli Berti
field Indirizzo: Via Roma 3
press Riferimenti e sedi
field Prima destinazione/Destinatario: Cantiere Müller
field Prima destinazione/Indirizzo: Via del Lavoro 3
field Prima destinazione/Provincia: UD
do customer: Pegorer
press Riferimenti e sedi
field Prima destinazione/Destinatario: Cantiere Zanella
field Effetti e preventivi/Destinatario:

# The same once more changes nothing, also where the desk has corrected a site.
press Modifica
fill Prima destinazione/Destinatario: Cantiere Nuovo
keys Ctrl+S
see Salvato
do take in: indirizzi
press Destinazioni
press Importa le altre
press Avvia
see Schede cambiate qui nel frattempo
press Lasciale come sono
see Schede importate: 0, Errori: 3
press Chiudi

do customer: Pegorer
press Riferimenti e sedi
field Prima destinazione/Destinatario: Cantiere Nuovo

make file contatti.csv: Codice cliente|Nome|Telefono|E-mail;00003|Luca Verdi|333 1|luca@berti.it;00006|Anna Neri|333 2|
do take in: contatti
see F.lli Berti: Luca Verdi
picture listed-contacts
press Referenti
press Avvia
see Schede nuove: 0, cambiate: 2
keys Return
do customer: Berti
field Ragione sociale: F.lli Berti
field Telefono:
field Referente: Luca Verdi
field Telefono referente: 333 1
field E-mail referente: luca@berti.it

# Who has moved gets his new address.
make file traslochi.csv: Codice cliente|Ragione sociale|Indirizzo|CAP|Città|Prov.;00003|F.lli Berti|Via Milano 1|22063|Cantù|CO
do take in: traslochi
press Dati delle schede
press Avvia
see Schede nuove: 0, cambiate: 1
keys Return
do customer: Berti
field Indirizzo: Via Milano 1

# Another report of that program writes the same streets and towns otherwise.
make file clienti per zona.csv: Codice|Nominativo|Indirizzo|CAP|Comune;00003|F.lli Berti|VIA MILANO,1|22063|CANTU';00006|Costruzioni Pegorer|V. ROMA, 6|33100|UDINE
do take in: clienti per zona
press Avvia
see Schede nuove: 0, cambiate: 2
keys Return

# Suppliers have the same numbers there. Where nothing says whose the sites are they are customers.
make file fornitori.csv: Codice|Ragione sociale|Indirizzo|CAP|Città;00003|Tute Veneto|Via Adige 1|37100|Verona;00007|Stampi Lario|Via Adda 7|22100|Como
do take in: fornitori
press Avvia
see Schede nuove: 2, cambiate: 0
keys Return
make file altri.csv: Codice|Ragione sociale|Indirizzo|CAP|Città|Partita IVA;00006|Guanti Lazio|Via Tevere 1|00100|Roma|00743110157
do take in: altri
press Avvia
press Fornitori
see Schede nuove: 1, cambiate: 0
keys Return
make file sedi.csv: Codice|Indirizzo|CAP|Città;00007|Via Sile 1|31100|Treviso
do take in: sedi
press Destinazioni
press Avvia
see Schede nuove: 0, cambiate: 1
keys Return
do customer: Sala
press Riferimenti e sedi
field Prima destinazione/Destinatario: Fonderie Sala
field Prima destinazione/Indirizzo: Via Sile 1

# Nor are suppliers in a list of both taken for sites of the customers who have their numbers.
make file clienti.csv: Codice|Ragione sociale|Indirizzo|Città;00071|Albergo Adda|Via Adda 1|Udine;00072|Albergo Brenta|Via Brenta 2|Udine
do take in: clienti
press Avvia
keys Return
make file tutti.csv: Tipo|Codice|Ragione sociale|Indirizzo|Città;C|00071|Albergo Adda|Via Adda 1|Udine;F|00071|Viti Sud|Via Sele 1|Salerno;F|00072|Dadi Sud|Via Tanagro 2|Salerno
do take in: tutti
press Avvia
see Schede nuove: 2, cambiate: 0
keys Return
