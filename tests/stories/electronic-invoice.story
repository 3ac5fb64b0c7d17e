# The town hall gets its invoice as a file: the VAT is the state's, so only the rest is to be paid.
today 19/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00003
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
press Cliente
fill Causale contabile: FV
keys Ctrl+S
see Un ufficio pubblico versa l'IVA allo Stato
see a meno che ti trattenga la ritenuta d'acconto
keys Return
not see Salvato
fill Causale contabile: FVSP
press Riferimenti
fill Vostro ordine: DET-41
fill Tracciabilità: CIG:Z1A2B3C4D5
press Fattura elettronica
see Il documento non è confermato
press Annulla
keys F9 Return Return Escape
see Confermato

keys F11
see E' stato generato il file "IT09142700351_00001.xml" nella cartella
picture electronic-invoice
keys Return
press Riferimenti
field Invio elettronico: 1
written IT09142700351_00001.xml: <FormatoTrasmissione>FPA12<
written IT*.xml: <CodiceDestinatario>UF7K2Q<
written IT*.xml: <TipoDocumento>TD01<
written IT*.xml: <IdDocumento>DET-41<
written IT*.xml: <CodiceCIG>Z1A2B3C4D5<
written IT*.xml: <ImponibileImporto>570.00<
written IT*.xml: <Imposta>125.40<
written IT*.xml: <EsigibilitaIVA>S<
written IT*.xml: <ImportoTotaleDocumento>695.40<
written IT*.xml: <ModalitaPagamento>MP05<
written IT*.xml: <ImportoPagamento>570.00<
written IT*.xml: <DataScadenzaPagamento>2026-04-19<
written IT*.xml: <IBAN>IT04W0987112700000000004521<

# The file is of the card as it stands, and what the interchange would refuse is named.
press Modifica
press Cliente
fill Codice ufficio: UF7
see sei lettere o cifre
fill Codice ufficio: UF7K2Q
fill CAP: 4203
press Fattura elettronica
see IT09142700351_00002.xml
see CAP (5 cifre): 4203
picture electronic-invoice-doubts
keys Return
fill CAP: 42030

# The tender's code stands beside the order's number: without that nobody can pay.
press Riferimenti
fill Vostro ordine:
press Fattura elettronica
see IT09142700351_00003.xml
see ci entra solo con il numero dell'ordine. Nella pagina Riferimenti scrivi Vostro ordine, poi genera
keys Return

# The format has no room for a long order: the office would look for another one.
fill Vostro ordine: DETERMINA 2026/000123
press Fattura elettronica
see l'ordine del cliente è «DETERMINA 2026/00012»
keys Return
fill Vostro ordine: DET-41
keys Ctrl+S
press Riferimenti
field Invio elettronico: 4
quit
