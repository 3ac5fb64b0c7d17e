# A firm that works with every partner there is finds a line for each in its menus, and all of them answer.
today 31/03/2026
begin in counter
make file .local/share/norvo/EXCHANGE.CNF: edi.mittente = 8012345000017;quelp.concessionario = 042;flash.identificativo = PAV000042;flash.nome = Emilia;flash.mail = info@emilia.it;tarvo.fornitore = F042;tarvo.clienti = C00001;statistiche.conto = 12345;statistiche.cliente = C00001;statistiche.marca = SAMPLEX;statistiche.concessionario = 1234567;logistico.depositante = EMILI;distributore.concessionario = 12345;contratto.consumabili.tipo_ordine = OC;contratto.stampanti.tipo_ordine = OC;contratto.reintegro.tipo_ordine = OC;contratto.postazioni.tipo_ordine = OC;contratto.xerox.tipo_ordine = OC;contratto.generica.tipo_ordine = OC;contratto.vrt2009.tipo_ordine = OC;contratto.mepa.tipo_ordine = OC;kpz.stampanti = MAC;kpz.cliente = Banca KPZ;muren.cliente = Muren;kpz.clienti = C00001;kpz.fatture = Tolvanek_KPZ_Fatture_;kpz.codice = KPZ;kpz.testata = Tolvanek;sap.mittente = EMILIA;sap.porta = SAPPRD;sap.nome = Emilia;sap.conto = 0012000001
choose Manutenzione > Impostazioni del programma
keys Ctrl+Up
press Assistenza
fill FLGS: 272
fill FLG2: 524564
press Salva
quit
start again COUNTER
walk Ordini
walk Vendite
walk Magazzino
choose Manutenzione > Esporta tutti gli archivi con i lotti del rivenditore…
see Norvo scrive tutti i dati di tutte le aziende
keys Escape
