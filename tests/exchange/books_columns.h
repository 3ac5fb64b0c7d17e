// What the program that receives the books knows of its tables: the columns in their order, and the kind of
// value in each: n a number, f a decimal in quotes, d a date, t another text, ? any of them or null. Behind
// it stands the place of that value in the record, for those that go out as they are; the table's line ends
// with its archive.
#pragma once

#include <string_view>

// Describes the receiving program's tables as one constant text, to be read from top to bottom. A
// line at the margin opens a table, and the indented lines after it list its columns until the
// next such line. An archive can feed several tables: TBUT stands behind QX_Aziende, QX_Sedi and
// QX_Attivita. Nested tables have a path that starts with their parent's, so the rows of a
// document are described after the document itself. Order matters throughout, since the columns
// are listed in the receiver's sequence.
inline constexpr std::string_view receivers_columns = R"(
QX_Aziende QX_Aziende TBUT
  @numrec:n Codice:t RagioneSociale:t36 Indirizzo:t76 Localita:t116 CAP:t158 Provincia:t156 val_Nazione:n
  val_CodiceISO:n val_PersonaFisica:n PartitaIVA:t164 CodiceFiscale:t176 Cognome:t194 Nome:t234 DataNascita:d274
  val_Sesso:n ComuneNascita:t278 ProvinciaNascita:t318 val_TipoLiquidazione:n RagioneSocialeDest:t IndirizzoDest:t582
  LocalitaDest:t622 CAPDest:t662 ProvinciaDest:t668 Email:t730 SitoWeb:t770 val_AttivitaIVA:n Telefono:t680 Fax:t710
  val_RegimeFiscale:n val_StatoLiquidazione:n val_TipoSocieta:n val_SocioUnico:n CapitaleSociale:f844
  ProvinciaREA:t852 REA:t854 val_CodiceISO:n
QX_Sedi QX_Sedi TBUT
  @numrec:n Codice:t code_Azienda:t val_TipoSede:n val_DestinazioneMerce:n Denominazione:t36 Indirizzo:t76
  Localita:t116 CAP:t158 Provincia:t156 Telefono:t680 Email:t730
QX_Attivita QX_Attivita TBUT
  @numrec:n NumeroInterno:? code_Azienda:t CodiceAttivita:t320 Descrizione:t360 PercProRata:f812 NumeroRiga:?
QX_Esercizi QX_Esercizi
  @numrec:n Codice:? DataInizio:? DataFine:? tra_Descrizione:? code_EsercizioPrecedente:? AddSaldoPrec:?
  code_Azienda:t
QX_StatoArchivi QX_StatoArchivi SYST
  @numrec:n code_Valuta:t AutoAccordiQuadro:n AutoBancheAzienda:n AutoTitoliDeposito:n AutoCategorieCespiti:n
  AutoMagazzini:n AutoMisuratoriFiscali:n AutoTipologieDocumenti:n AutoRegistriIVA:n val_TipoContabilita:?
  AutoEsercizi:n AutoLotti:n GestioneCaricoLotti:n DataGestioneLottiCarico:d556 GestioneScaricoLotti:n
  DataGestioneLottiScarico:d558 LastPrimaNota:n26 DataUltimaRegistrazione:d30 DataUltimaRegBollato:d38
  UltNumPagDefinitiva:n40 LastPartiteAperte:n44 DataUltRipresaPA:d48 UltimoNumCespite1:n50 UltimoNumCespite2:n54
  UltimaPagBeniAmm:n58 AnnoIVAInCorso:n62 ImportoMinimoIVA:f72 CredIVAPeriodo:f88 CredIVAAnnuale:f104
  CredIVAAnnualeSucc:f120 ImportoAccDicembre:f168 PercPenaleIVATrim:f176 DataUltimaLiquidazione:d180
  LastModelliIVA:n330 LastLiquidazioniIVA:n334 UltimoNumProgrIVA:n338 UltimoNumProgrIVASucc:n340 LastIVADifferita:n182
  ImportoIVADiffPeriodo:f194 ImportoIVAEsigPeriodo:f210 ImportoIVADiffProgr:f226 ImportoIVADiffProgrSucc:f350
  ImportoIVACredDiffPer:f242 ImportoIVACredEsigPer:f258 ImportoIVACredDiffProgr:f274 ImportoIVACredDiffProgrSucc:f366
  CreditoIVACompensazioni:f290 CreditoIVAUtilTributi:f306 CreditoIVACompLiq:f322 AnnoElenchiIVA:n374
  DataAggElenchi:d376 DataFineAnalisiElenchi:d378 ImportoCorrVentPer:f392 ImportoCorrVentAnno:f408
  ImportoIVACorrVentPer:f424 ImportoCorrVentAnnoSucc:f440 LastCaricoScarico:n470 DataCarScaDef:d478 UltimoAnnoInv:n486
  LastDocumentiFiscali:n488 LastClassiSconto:n492 DataUltimoAggProvv:d496 LastProvvigioni:n498 DataUltStampaProvv:d502
  LastEffetti:n508 DataUltimoEffetto:d512 LastOrdiniClienti:n514 LastPreventivi:n942 DataUltimoOrdCliente:d522
  LastOrdiniFornitori:n524 DataUltimoOrdFornitore:d532 LastScontrini:n534 NumScontrinoDef:n538 NumScontrinoEmesso:n542
  DataUltScontrinoEmesso:d546 DataUltimoMovCentriCosto:d922 LastRipartCentriCosto:n924 LastMovimentiCentriCosto:n918
  DataInizioGestCentriCosto:d928 LastAggrCentriCosto:n930 LastMovimentiLotti:n552 DataUltCessIntrastat:d938
  DataUltAcqIntrastat:d940 val_NumDecimaliQta:n636 val_Valori:n770 val_ValoriUnitari:n768 SimboloValuta:?
  LastAccordiQuadro:n504 LastClientiFornitori:n816 LastArticoli:n824 LastPercipienti:n820 LastLotti:n548
  GiornoFissoScadenza:n652 GirocPortEffetti:n644 SottocontoBanca:n776 ChiusuraFatture:n646 SeparatoriSchede:n806
  val_CifreMastro:? val_CifreConto:? PassContabilita:n648 GestCentriCosto:n796 AvvertimentoCDC:n800 Barcode:n
  CodiceArticolo:n CodiceAlternativo:n AltezzaImgWeb:n LarghezzaImgWeb:n ArrotPrezzoVendita:n ArrotAlle:f674
  ArrotPrezzoIVAInclusa:n StampaDescAgg:n656 AggPrezzoAcquisto:n CodArtFornCodAlt:n662 AggListini:n AggPrezzoVendita:n
  DescrPadre:n696 PrezziFissiKit:n700 val_CalcoloPV:? code_InsDocFiscale:t682 VerificaCFPIVADocFisc:n CalcSottQta:n702
  CalcPesoColli:n698 val_AgenteAbbinato:? AddebitoSpeseAliquota:? val_TipoCalcoloProvv:? code_AliquotaIVA:t688
  FidoAttiva:n ConsolidaEffetti:n AgenteDestino:n val_ModoRichiamoOrdineC:? VerificaCFPIVAOrdCl:n
  ConfermaOrdineOC:n708 GiacenzeInEvasione:n710 ProponiTutteRighe:n760 ConsolidaRigheOC:n712 RifNumInterno:?
  RifNumProgressivo:? RifDataOrdine:? RifOrdCliente:? val_ModoRichiamoOrdineF:? VerificaCFPIVAOrdForn:n
  ConfermaOrdineOF:n718 ConsolidaRigheOF:n720 val_TipoPrezzoProposto:? val_TipoPrezzoCassa:? code_Listino:?
  val_TipoCodiceCassa:? DescrizioneEstesa:n CodiciBilancia:n NoScontrini:n NormalizzaCodici:n LottiMatricole:n780
  LottiDocFisc:? ObbligoDataScadenza:n ObbligoDataProduzione:n EsistenzaLottoScarico:n ControlloDataScad:n
  VerificaGiacenzaLotto:n RigheLottiDifferita:n794 AddSpeseTrasporto:? code_BancaAzienda:t UltimoNumInvioFE:n894
  DichiarazioneIntento:? code_Azienda:t
QX_Utenti QX_Utenti TBPU
  @numrec:n NickName:t26 NomeCompleto:t26 ParolaChiave:?
QX_Valute QX_Valute TBVA
  @numrec:n Codice:t26 Descrizione:t28 Abbreviazione:t68 Simbolo:t
QX_TassiCambio QX_TassiCambio TBVA
  @numrec:n code_ValutaDa:t code_ValutaA:t26 TassoCambio:f94 Arrotondamento:f80 TSUltimaVariazione:?
QX_AliquoteIVA QX_AliquoteIVA TBAI
  @numrec:n Codice:t26 tra_Descrizione:t30 PercentualeIVA:f70 PercentualeIndetraibile:f74 val_RiferimentoElencoIVA:?
  val_RichiedeInvCont:n RiferimentoNormativo:t82 @notes:t
QX_AliquoteCompensiTerzi QX_AliquoteCompensiTerzi TBQA
  @numrec:n Codice:t26 tra_Descrizione:t30 PercentualeAliquota:f70 @notes:t
QX_CausaliCompensiTerzi QX_CausaliCompensiTerzi TBQC
  @numrec:n Codice:t26 tra_Descrizione:t30 SiglaFiscale:t88 val_TipoQuadro:n CodiceTributo:t72
  code_AliquotaCompensiTerzi:t76 CodiceGruppoTributo:t80 PercentualeImponibile:f82 val_GestioneINPS:n
  PercImponibileINPS:f92 PercContributoINPS:f96 PercContributoINPSCaricoPerc:f100 @notes:t
QX_Sconti QX_Sconti TBSC
  @numrec:n Codice:t26 Descrizione:t28 @notes:t
QX_Vettori QX_Vettori TBVE
  @numrec:n Codice:t26 Descrizione:t28 Telefono:t78 Fax:t108 Note:t128 Indirizzo:t188 Localita:t228 CAP:t268
  Provincia:t274 val_Nazione:n val_CodiceISO:n PartitaIVA:t276 CodiceFiscale:t288 NumIscrizioneAlbo:t304 @notes:t
QX_CondizioniConsegna QX_CondizioniConsegna TBTC
  @numrec:n Codice:t26 Descrizione:t30 DescrizioneEstesa:t60 val_CodiceIncoterm:n @notes:t
QX_CondizioniPagamento QX_CondizioniPagamento TBPG
  @numrec:n Codice:t26 tra_Descrizione:t34 val_TipologiaPagamento:? NumeroRate:n76 val_TipologiaScadenza:n
  val_TipologiaGiornoFisso:n GiornoFisso:n82 val_Mese1:? val_Mese2:? Sconto:t88 Intervallo:n108 PrimaRata:n106
  val_TipologiaCalcoloRate:? val_RipartizioneIVA:? RipartizioniImponibile:? @notes:t
QX_CondizioniPagamento/@rows QX_RigheCondizioniPagamento TBPG
  NumeroRiga:? Intervallo:n106 PercImporto:f130
QX_CategorieProvvigionali QX_CategorieProvvigionali TBCP
  @numrec:n Codice:t26 tra_Descrizione:t30 ProvvigioneBase:f70 Ricarico:t74 ScontoMassimo:? RicaricoMinimo:t250
  RicaricoMassimo:t262 ProvvigioneMinima:f274 ProvvigioneMassima:f278 code_Azienda:? @notes:t
QX_CategorieProvvigionali/@rows QX_RigheCatProvvigionali TBCP
  NumeroRiga:? Sconto:t90 Provvigione:f102
QX_TipologieDocumenti QX_TipologieDocumenti TBTD
  @numrec:n Codice:t26 tra_Descrizione:t28 Suffisso:t90 val_TipoDocumento:? NumeroStampante:n96 NumeroCopie:n98
  code_CausaleMagazzino:t82 code_CausaleContabile:t86 code_Azienda:t @notes:t
QX_TipologieDocumenti/@rows QX_RigheTipologieDocumenti
  NumeroRiga:? UltimoNumConfermato:? DataUltimoDocConfermato:? code_Esercizio:?
QX_RaggruppamentoConti QX_RaggruppamentoConti TBCO
  @numrec:n Codice:t26 tra_Descrizione:t28 code_Azienda:? @notes:t
QX_CentriCosto QX_CentriCosto TBCR
  @numrec:n Codice:t26 tra_Descrizione:t42 val_TipoCosto:n QuotaPartecipazione:f84 val_TipoProprieta:n
  DescrizioneAgg:t110 Note:t150 code_Azienda:? @notes:t
QX_Commesse QX_Commesse TBMM
  @numrec:n Codice:t26 tra_Descrizione:t34 Note:t94 code_Azienda:? @notes:t
QX_GruppiClientiFornitori QX_GruppiClientiFornitori TBRG
  @numrec:n Codice:t26 tra_Descrizione:t30 val_TipoGruppo:n code_GruppoClienteFornitore:? code_Azienda:? @notes:t
QX_SchedeContabili QX_SchedeContabili DBSK
  @numrec:n Codice:t26 tra_Descrizione:t36 val_TipoScheda:n val_TipoMastro:n val_TipoMovimentazione:n
  code_RaggruppamentoConti:t82 val_ModificaCespiti:n code_RaggruppamentoCEE:t86 code_RaggruppamentoCEEAlt:t98
  code_RipartizioneCentriCosto:t248 code_Azienda:? @notes:t
QX_SchedeContabili/@QX_ProgressiviSchedeCont QX_ProgressiviSchedeCont
  SaldoEsPreCEE:? code_Esercizio:? code_Azienda:t
QX_CategorieMerceologiche QX_CategorieMerceologiche TBCT
  @numrec:n Codice:t26 tra_Descrizione:t32 code_SottocontoVendita:t72 code_SottocontoAcquisto:t82 PercProvvigioni:f92
  Ricarico:t98 RepartoPOS:n110 val_GestioneLotti:n code_GruppoCategorie:? val_TipoScheda:n CodiceAlternativo:t112
  code_Azienda:? @notes:t
QX_CategorieQuarvel QX_CategorieQuarvel TBOL
  @numrec:n Codice:t26 tra_Descrizione:t38 code_CategoriaMerceologica:t78 code_Azienda:? @notes:t
QX_TipologieProdotti QX_TipologieProdotti TBTP
  @numrec:n Codice:t26 tra_Descrizione:t28 code_Azienda:? @notes:t
QX_Magazzini QX_Magazzini TBMA
  @numrec:n Codice:t26 Descrizione:t28 val_Fiscale:n code_Azienda:t @notes:t
QX_TitoliDeposito QX_TitoliDeposito TBDE
  @numrec:n Codice:? Descrizione:t28 val_TipoDeposito:n val_TipoMerce:n code_Magazzino:t code_Azienda:t @notes:t
QX_CausaliMagazzino QX_CausaliMagazzino TBCM
  @numrec:n Codice:t26 tra_Descrizione:t30 val_TipoMerce:n val_TipoCausale:? code_TitDepUscita:? code_TitDepEntrata:?
  CausaleTrasporto:t82 val_DdTFatturare:n val_NaturaTransazione:n code_Azienda:t @notes:t
QX_RegistriIVA QX_RegistriIVA TBRV
  @numrec:n Codice:t26 Descrizione:t28 val_RegistroIVA:n UPAcquisito:n70 DataUPAcquisito:d74 UPAnnoIVASuccessivo:n76
  DataUPAnnoIVASuccessivo:d80 UPStampato:n82 DataUPStampato:d86 UltimaPaginaStampata:n88 code_Attivita:?
  code_Azienda:t @notes:t
QX_CausaliContabili QX_CausaliContabili TBCC
  @numrec:n Codice:t26 tra_Descrizione:t30 DescrizionePN:t70 val_TipoCausale:? val_TipoGestPA:? val_TipoGestIVA:n
  val_Incremento:n code_RegistroIVA:t106 code_Azienda:t @notes:t
QX_CausaliContabili/@rows QX_RigheCausaliContabili
  NumeroRiga:? TipoCodice:? code_SchedaContabile:? code_ClienteFornitore:?
QX_RaggruppamentoCEE QX_RaggruppamentoCEE TBXE
  @numrec:n Codice:t26 tra_Descrizione:? val_TipoScheda:? val_TipoGruppo:? SequenzaStampa:? Livello:?
  ElementoXBRL:t318 Formattazione:t code_Azienda:? @notes:t
QX_RaggruppamentoCEE/@rows QX_RigheRaggruppamentoCEE
  NumeroRiga:? code_RaggruppamentoOP:? val_Operazione:?
QX_UnitaMisura QX_UnitaMisura
  @numrec:n Codice:? tra_Descrizione:?
QX_UnitaMisura/@rows QX_RigheUnitaMisura
  Abbreviazione:? CoefficienteConversione:? val_UnitaMisFiscale:?
QX_Produttori QX_Produttori DBCF
  @numrec:n Codice:t26 RagioneSociale:t32 @notes:t
QX_Articoli QX_Articoli DBMG
  @numrec:n val_Tipo:? Codice:t26 tra_Descrizione:t42 tra_DescrizioneEstesa:t122 tra_DescrizioneScontrino:t242
  code_UnitaMisura:? code_CodicePrimario:? BarCode:t104 CodiceAlternativo:t88 CodiceQuarvel:t738
  code_CategoriaMerceologica:t82 code_Tipologia:t254 code_AliquotaIVA:t256 Ubicazione:t274 PrezzoCatalogo:f302
  code_Fornitore:t312 ScontoFornitore:t318 PrezzoAcquisto:f338 DataCondizioni:d346 CodiceArticoloFornitore:t348
  Ricarico:t468 PrezzoVendita:f488 ScontoPromozionale:t496 PrezzoIVAInclusa:f516 QtaMinimaAcquisto:f536
  QtaMinimaVendita:f542 Altezza:f548 Larghezza:f554 Profondita:f560 CodiceCapoGruppo:t566 val_InConfezione:n
  QtaInConfezione:n584 TempoRiordinoPrev:n586 TempoRiordinoEff:n588 NumeroColli:n590 Peso:f592 Note:t598
  code_ContropartitaVendita:t628 code_ContropartitaAcquisto:t638 val_FmtEtkVetrina:n val_PrezzoAlPeso:n
  val_StampaEtichetta:n val_GestioneFiscale:n val_GestioneMagazzino:n val_StampaListino:n code_Agente:t660
  ProvvigionePerc:f664 code_CategoriaProvvigionale:t668 code_Produttore:t696 val_GestioneLotti:n URI_Immagine:t754
  val_GestioneWeb:n val_Obsoleto:n SpeseTrasporto:f984 PeriodoAnalisiFIFO:n914 CodiceTaric:t916 val_CodiceISOPaese:n
  CoefficienteMassaNetta:f926 PrezzoListinoFuturo:f680 DataListinoFuturo:d688 PrezzoPromAcquisto:f710
  DataInizioPromAcquisto:d884 DataFinePromAcquisto:d718 PrezzoPromVendita:f898 DataInizioPromVendita:d886
  DataFinePromVendita:d888 DescrizioneInLingua:t936 ProvinciaOrigine:t932 code_Azienda:? @notes:t
QX_Articoli/@QX_DatiArticoliMagazzino QX_DatiArticoliMagazzino DBMG
  code_Magazzino:t QuantitaMinima:f524 QuantitaMassima:f530 code_Azienda:t
QX_Articoli/@QX_PartiArticoli QX_PartiArticoli DBMX
  NumeroRiga:n4 code_Articolo:t6 code_RigheUnitaMisura:? Quantita:f22 PrezzoUnitario:f36 Sconto:t44
QX_RipartCentriCosto QX_RipartCentriCosto DBDR
  @numrec:n Codice:t26 Descrizione:t36 code_Azienda:t @notes:t
QX_RipartCentriCosto/@rows QX_RigheRipCentriCosto DBRH
  NumeroRiga:n4 code_CentroCosto:t6 Percentuale:f22
QX_AggrCentriCosto QX_AggrCentriCosto DBCA
  @numrec:n Codice:t26 tra_Descrizione:t36 code_Azienda:t @notes:t
QX_AggrCentriCosto/@rows QX_RigheAggrCentriCosto DBRF
  NumeroRiga:n4 val_TipoCodice:n code_CentroCosto:t8 code_RigaAggregazione:t24 Percentuale:f34
QX_ClassiSconto QX_ClassiSconto DBCS
  @numrec:n NumeroInterno:n0 code_ClienteFornitore:t26 code_GruppoClienteFornitore:t32 val_ClasseSconto:?
  code_Valuta:t code_Azienda:t @notes:t
QX_ClassiSconto/@rows QX_RigheClassiSconto DBRL
  NumeroRiga:n4 code_CategoriaMerceologica:t6 code_Articolo:t12 Sconto:t28 code_Produttore:t40 PrezzoNetto:f54
QX_Listini QX_Listini DBLI
  @numrec:n Codice:? tra_Descrizione:? val_Listino:n code_Listino:t Scostamento:t102 code_Valuta:t code_Azienda:?
  @notes:t
QX_ClientiFornitori QX_ClientiFornitori DBCF
  @numrec:n Tipo:? Codice:t26 RagioneSociale:t Indirizzo:t112 Localita:t152 CAP:t192 Provincia:t198 val_Regione:?
  val_Nazione:n code_Zona:t394 Telefono:t234 Fax:t294 IndirizzoEmail:t832 val_PersonaFisica:n
  code_GruppoClienteFornitore:t202 val_CodiceISO:n PartitaIVA:t206 CodiceFiscale:t218 code_CondizionePagamento:t354
  code_Banca:t362 ContoCorrente:t374 code_Agente:t396 code_AliquotaIVA:t400 code_Sconto:t404 val_AddebitoSpese:n
  val_RaggruppamentoDdT:n code_Listino:t code_Valuta:t SottRiepilogativo:? Note:t416 code_ClienteFornitore:t446
  code_SchedContCliente:t452 val_AllegatiIVA:n code_Vettore:t466 code_CondizioneConsegna:t1154 val_AddebitoImballo:n
  SpeseTrasporto:f480 val_Percipiente:n RiferimentoInterno:t892 ParolaChiave:t922 val_AbilitaSitoInternet:n CIN:t1000
  val_AbilitaRID:n val_ModalitaTrasporto:n CodiceAlternativo:t1006 NoteVettore:t1122 val_ModalitaInvio:n
  val_SoggettoPrivato:n ControlloIBAN:t1164 RifAggiuntivo1:t1166 RifAggiuntivo2:t1206 RifAggiuntivo3:t1246
  val_EsclusoOpIVARil:n val_TipoContrOpIVARil:n Cognome:t1290 Nome:t1330 val_Sesso:n DataNascita:d1370
  ComuneNascita:t1372 ProvinciaNascita:t1412 CodStatoEstero:t1414 CodUnivocoUfficio:t1458 code_Azienda:? @notes:t
QX_ClientiFornitori/@QX_DatiCliForAzienda QX_DatiCliForAzienda DBCF
  code_BancaAzienda:t368 code_Azienda:t
QX_Indirizzi QX_Indirizzi DBCF
  @numrec:n code_ClienteFornitore:t26 val_TipoIndirizzo:? Codice:? RagioneSociale:? Indirizzo:? Localita:? CAP:?
  Provincia:? val_Regione:? val_Nazione:? RifAggiuntivo2:? RifAggiuntivo3:? code_Azienda:?
QX_Contatti QX_Contatti DBCF
  @numrec:n Codice:t26 code_ClienteFornitore:t26 code_Indirizzo:t26 Contatto:? TelefonoContatto:? EmailContatto:t1062
  RifAggiuntivo1:? RifAggiuntivo2:? NumeroRiga:? code_Azienda:?
QX_Prezzi QX_Prezzi DBLP
  @numrec:n code_Listino:? code_Articolo:? Prezzo:f14 code_Azienda:?
QX_DatiInventario QX_DatiInventario DBIN
  @numrec:n NumeroInterno:t Codice:t26 tra_Descrizione:t42 code_CategoriaMerceologica:? code_Azienda:t @notes:t
QX_DatiInventario/@rows QX_RigheDatiInventario DBIN
  NumeroRiga:? Anno:? QtaCarico:f88 QtaScarico:f94 QtaRimanenza:f100 ValoreUnitMedio:f114 ValoreUnitUltimoCosto:f146
QX_ArticoliIndesiderati QX_ArticoliIndesiderati DBMI
  @numrec:n Codice:t26 tra_Descrizione:t42 code_UnitaMisura:t228 BarCode:t88 code_CategoriaMerceologica:t82
  code_AliquotaIVA:t224 PrezzoCatalogo:f240 ScontoFornitore:t254 PrezzoAcquisto:f274 DataCondizioni:d282
  CodiceArticoloFornitore:t284 code_Produttore:t300 code_Azienda:t @notes:t
QX_Banche QX_Banche DBBA
  @numrec:n Codice:t26 Descrizione:t32 Indirizzo:t72 CAP:t112 Localita:t118 Provincia:t158 val_Nazione:n Note:t160
  ABI:t190 CAB:t196 Gruppo:t202 CodiceNazione:t206 SWIFT:t208 @notes:t
QX_BancheAzienda QX_BancheAzienda DBBZ
  @numrec:n Codice:t26 Descrizione:t32 code_Banca:t72 Telefono:t78 Fax:t108 ContoCorrente:t128 SIA:t148
  SalvoBuonFineConcesso:f162 SalvoBuonFineUtilizzato:f178 ScontoConcesso:f194 ScontoUtilizzato:f210
  NGiorniDispDopoIncasso:n218 NGiorniDispSalvoBuonFine:n220 NGiorniDispAlloSconto:n222 ImportoAffidatoInCC:f232
  ImportoAffPortEffetti:f248 ImportoProgrEffetti:f264 code_SchedContBanca:t272 code_SchedContEffDopoIncasso:t282
  code_SchedContBancaSBF:t292 Note:t302 TassiInteressiCredito:f392 TassiInterDebGarantito:f396
  TassiInteressiDebScoperto:f400 CommissioniMaxScoperto:f404 SpesePerOperazione:f416 SpesePerBonifici:f432
  SpeseBolli:f448 SpeseTenutaConto:f464 SpeseChiusuraLiquid:f480 NGiorniValutaContante:n488 NGGValutaSuPiazza:n490
  NGGValutaFuoriPiazza:n492 CommissioniIncassiEffetti:f502 CommissioniDistintaEffetti:f518 SpeseEffettiInsoluti:f534
  SpeseDistintaEffettiInsoluti:f550 val_PresentazioneEffetti:n CIN:t560 SpeseBonificiCBI:f570 ControlloIBAN:t578
  IBAN:? code_Azienda:t @notes:t
QX_Percipienti QX_Percipienti DBPE
  @numrec:n Codice:t26 Titolo:t158 Cognome:t32 Nome:t72 DataNascita:d156 val_Sesso:n val_PersonaFisica:n
  LuogoNascita:t114 ProvinciaNascita:t154 Indirizzo:t178 Localita:t224 CAP:t218 Provincia:t264 val_ResEstero:n
  CodPaeseEstero:t452 PaeseEstero:t412 CodiceFiscalePE:t456 val_CodiceISO:n CodiceFiscale:t266 val_Nazione:n
  PartitaIVA:t284 Telefono:t296 Fax:t326 code_Fornitore:t402 code_CausaleCompensiTerzi:t398 code_Banca:t346
  ContoCorrente:t352 IntestazioneCC:t368 val_TipoCertificazione:n code_Azienda:? @notes:t
QX_MisuratoriFiscali QX_MisuratoriFiscali TBMF
  @numrec:n Codice:t26 Descrizione:t30 code_ClienteFornitore:t70 code_CausaleVendita:t76 code_CausaleReso:t80
  UltimoPLUTrasmesso:n214 UltimoScontrinoEmesso:n218 DataUltimoScontrinoEmesso:d222 code_Azienda:t @notes:t
QX_AccordiQuadro QX_AccordiQuadro DBAC
  @numrec:n Codice:t26 Descrizione:t42 code_Cliente:t88 code_Fornitore:t82 DataInizioValidita:d94 DataFineValidita:d96
  RiferimentoFornitore:t98 Gruppo:t128 code_Valuta:t code_Azienda:t @notes:t
QX_AccordiQuadro/@rows QX_RigheAccordiQuadro DBRQ
  NumeroRiga:n4 code_Articolo:t6 Quantita:f22 PrezzoAcquisto:f36 ScontoAcquisto:t44 PrezzoVendita:f64
  ScontoVendita:t72
QX_Effetti QX_Effetti DBEF
  @numrec:n NumeroInterno:n0 StatoEffetto:n1390 DataScadenza:d26 code_Cliente:t1348 code_Banca:t1354
  code_BancaAzienda:t1360 NumeroAssegnazone:n1366 DataAssegnazione:d1370 val_TipoEffetto:n val_TipoPresentazione:n
  Importo:f1382 DataDisponibilita:d1392 DataRegistrazionePN:d1394 RifTracciabilita:t1398 code_Azienda:t @notes:t
QX_Effetti/@rows QX_RigheEffetti DBEF
  NumeroRiga:? NumeroFattura:t28 DataFattura:d38 TotaleFattura:f48 ImportoScadenza:f64
QX_Provvigioni QX_Provvigioni DBPR
  @numrec:n NumeroInterno:n0 code_Agente:t26 Anno:n30 NumeroDocumento:t32 DataDocumento:d42 code_Articolo:?
  DescrizioneRiga:t60 Quantita:f100 PrezzoUnitario:f114 Sconto:t122 PercProvvFisse:f138 PercProvvVariabili:f142
  code_Cliente:t146 code_CausaleMagazzino:t158 ScontoGlobale:t164 ValoreUnitario:f188 ValoreProvvFisse:f204
  ValoreProvvVariabili:f220 code_SottocontoVendita:t230 val_Stato:n PercentualeMaturata:n val_PartitaChiusa:n
  ImportoProvvMaturato:? ImportoProvvCorrisposto:? ImportoProvvDaPagare:? code_Azienda:t @notes:t
QX_Agenti QX_Agenti DBAG
  @numrec:n Codice:t26 RagioneSociale:t Indirizzo:t110 Localita:t156 CAP:t150 Provincia:t196 val_Nazione:n
  PartitaIVA:t240 val_CodiceISO:n CodiceFiscale:t252 LuogoNascita:t198 DataNascita:d238 val_TipoAgente:n
  val_Dipendenti:n PosizioneEnasarco:t272 code_CategoriaProvvigionale:t292 PercentualeProvvigioni:f268
  code_Agente:t298 Livello:n296 code_Azienda:? @notes:t
QX_Zone QX_Zone TBZO
  @numrec:n Codice:t26 Descrizione:t28 code_Agente:t68 code_Azienda:? @notes:t
QX_CaricoScarico QX_CaricoScarico DBMV
  @numrec:n NumeroInterno:n0 DataRegistrazione:d26 code_CausaleMagazzino:t28 NumeroDDT:t32 DataDDT:d42
  NumeroFatturaNC:t44 DataFatturaNC:d54 code_TitDepUscita:? code_TitDepEntrata:? code_ClienteFornitore:t64
  code_Indirizzo:t120 code_Zona:t70 code_Agente:t72 code_DocumentoFiscale:n76 FlagsStato:n80 val_TipoMovimento:?
  code_AccordoQuadro:t86 DataCompetenzaContabile:d102 SpeseTrasporto:f112 NumeroPrimaNota:n126 val_IntraCEE:n
  val_ModalitaTrasporto:n code_CondizionePagamento:t134 code_CondizioneConsegna:t142 code_Valuta:t DataCambio:d26
  code_Esercizio:? code_Azienda:t @notes:t
QX_CaricoScarico/@rows QX_RigheCaricoScarico DBRM
  NumeroRiga:n4 code_Articolo:t8 code_RigheUnitaMisura:? Quantita:f32 ValoreUnitario:f46 ValoreUnitarioNetto:f46
  ValoreUnitNettoVC:f46 QuantitaFiscale:f104 ValoreUnitarioFiscale:f118 code_RigaOrdineCliente:?
  code_RigaOrdineFornitore:? code_Agente:t68 ProvvigioneFissa:f72 ProvvigioneVariabile:f76 ValoreUnitIVAInclusa:f88
  code_AliquotaIVA:t96 FlagsStato:n140 RiferimentoInterno:t146 code_AccordoQuadro:t176
QX_CaricoScarico/@rows/@QX_RigheMovimentiLotti QX_RigheMovimentiLotti DBRT
  code_Lotto:n6 Quantita:f10
QX_OrdiniClienti QX_OrdiniClienti DBOR
  @numrec:n NumeroInterno:n0 code_Tipologia:t28 code_TipologiaDF:t26 val_Stato:? NumeroProgressivo:n30 Suffisso:t34
  DataOrdine:d36 code_Cliente:t38 RagioneSociale:t Indirizzo:t124 Localita:t164 CAP:t204 val_Nazione:? Provincia:t210
  PartitaIVA:t212 code_Indirizzo:t224 RagSoc_Dest:t Indirizzo_Dest:t310 Localita_Dest:t350 CAP_Dest:t390
  Provincia_Dest:t396 val_NazioneDest:? ScontoGlobale:t398 val_AddSpese:n code_Listino:t code_Agente:t412
  RiferimentoOrdine:t418 code_CondizionePagamento:t462 code_Banca:t470 code_BancaAzienda:t476 val_RaggruppamentoDdT:n
  val_DdTFatturare:n code_CondizioneConsegna:t1360 AspettoBeni:t482 NumeroColli:n512 Peso:t544 Volume:t552
  val_AddettoTrasporto:? code_Vettore1:t1502 code_Vettore2:t1504 SpeseImballo:f670 SpeseTrasporto:f686
  SpeseIncasso:f702 SpeseVarie:f718 SpeseBolli:f734 code_CausaleMagazzino:t742 CausaleTrasporto:t746
  code_TitDepEntrata:? code_TitDepUscita:? Note:? RifAggiuntivo1:? RifAggiuntivo2:t1426 RifTracciabilita:t1560
  Ticket:? code_Valuta:t DataCambio:d36 CoefficienteCambio:? val_EvasParziale:n val_TipoEvasione:n
  DataPrevConsegna:d864 DataPrevInstallazione:d1556 DataProtCliente:d1558 QtaObsoleti:f1510 val_RaggrupOrdini:n
  code_CausContabile:t868 AnNumDocPA:t872 NIFattAcconto:n888 NFattAcconto:n892 SuffAcconto:t896 DataAcconto:d898
  ImponibileAcconto:f908 code_AliqAcconto1:t916 IVAAcconto:f928 NIFattAcconto2:n936 NFattAcconto2:n940
  SuffAcconto2:t944 DataAcconto2:d946 ImponibileAcconto2:f956 code_AliqAcconto2:t964 IVAAcconto2:f976
  DataRiesameISO:d1278 val_EsitoRiesame:n AzioniCorrettive:t1282 DataRiesameISO2:d1342 val_EsitoRiesame2:n
  RiferimentoWeb:t1364 val_NotaVariazAP:n PercRitenuta:f1482 ImportoRitenuta:f1494 Caparra:f992 Contrassegno:f1008
  val_StatoFido:? val_IntraCEE:n code_AccordoQuadro:t1260 val_ModalitaTrasporto:n TotaleImponibile:? TotaleIVA:?
  TotaleDocumento:? NumIntOrdForn:? CodUnivocoUfficio:t1602 Email:? Telefono:? Referente:? NumProgConsegna:?
  DataMaxInstallazione:? val_Sospeso:? val_RichiestoCollaudo:? code_Azienda:t @notes:t
QX_OrdiniClienti/@rows QX_RigheOrdiniClienti DBRO
  NumeroRiga:n4 code_Articolo:t10 DescArticolo:t26 code_RigheUnitaMisura:? Quantita:f70 ValoreUnitario:f84 Sconto:t92
  code_AliquotaIVA:t104 code_SottRicavo:t108 code_Agente:t120 ProvvigioneFissa:f124 ProvvigioneVariabile:f128
  RiferimentoInterno:t138 ValoreUnitarioNetto:f182 ValoreUnitNettoVC:f182 QtaFiscale:f190 ValoreUnitarioFiscale:f204
  ValoreUnitIVAInclusa:f220 PrezzoVendita:f332 PrezzoAcquisto:f316 CostoRiferimento:f370 DataPrevConsegna:d242
  QtaEvasa:f268 QtaNonEvadibile:f250 QtaEvRipresa:f268 TotRigaScont:f282 code_AccordoQuadro:t346 val_StatoRiga:?
QX_OrdiniFornitori QX_OrdiniFornitori DBAQ
  @numrec:n NumeroInterno:n0 code_Tipologia:t26 val_Stato:? NumeroProgressivo:n28 Suffisso:t32 DataOrdine:d34
  code_Fornitore:t36 DenominazioneFornitore:t IndirizzoFornitore:t122 LocalitaFornitore:t162 CAPFornitore:t202
  val_NazioneFornitore:? ProvinciaFornitore:t208 PartitaIVAFornitore:t210 code_ClienteFatt:t222 DenominazioneFatt:t
  IndirizzoFatt:t308 LocalitaFatt:t348 CAPFatt:t388 ProvinciaFatt:t394 val_NazioneFatt:? code_ClienteConsDir:?
  DenominazioneConsDir:? IndirizzoConsDir:? LocalitaConsDir:? CAPConsDir:? ProvinciaConsDir:? val_NazioneConsDir:?
  code_IndirizzoDestinazione:t396 DenominazioneDestinazione:t IndirizzoDest:t482 LocalitaDest:t522 CAPDest:t562
  ProvinciaDest:t568 val_NazioneDest:? ScontoGlobale:t570 val_AddSpese:n code_Listino:t code_CondizionePagamento:t586
  code_Banca:t594 code_BancaAzienda:t600 code_CondizioneConsegna:t976 val_AddettoTrasporto:? code_Vettore1:t
  code_Vettore2:? SpeseImballo:f746 SpeseTrasporto:f762 SpeseIncasso:f778 SpeseVarie:f794 code_CausaleMagazzino:t818
  code_TitDepEntrata:? code_TitDepUscita:? Note:t830 code_Valuta:t DataCambio:d34 CoefficienteCambio:?
  DataPrevConsegna:d908 code_CausContabile:t910 AnNumDocPA:t914 TotaleImponibile:? TotaleIVA:? TotaleDocumento:?
  code_AccordoQuadro:t950 val_ModalitaTrasporto:n val_EvasParziale:n code_Azienda:t @notes:t
QX_OrdiniFornitori/@rows QX_RigheOrdiniFornitori DBRA
  NumeroRiga:n4 code_Articolo:t10 DescArticolo:t26 code_RigheUnitaMisura:? Quantita:f70 ValoreUnitario:f84 Sconto:t92
  code_AliquotaIVA:t104 code_ContropartitaContabile:t108 RiferimentoInterno:t120 ValoreUnitarioNetto:f162
  ValoreUnitNettoVC:f162 QtaFiscale:f170 ValUnitarioFiscale:f184 ValoreUnitIVAInclusa:f200 DataPrevConsegna:d212
  QtaEvasa:f238 QtaNonEvadibile:f220 QtaEvRipresa:f238 TotRigaScont:f252 code_AccordoQuadro:t284 val_StatoRiga:?
QX_DocumentiFiscali QX_DocumentiFiscali DBDF
  @numrec:n NumeroInterno:n0 code_Tipologia:t26 NumeroProgressivo:n30 Suffisso:t34 DataDocumento:d36 code_Cliente:t38
  RagioneSociale:t Indirizzo:t124 Localita:t164 CAP:t204 Provincia:t210 val_Nazione:? PartitaIVA:t212
  code_Indirizzo:t224 RagSoc_Dest:t Indirizzo_Dest:t310 Localita_Dest:t350 CAP_Dest:t390 Provincia_Dest:t396
  val_NazioneDest:? ScontoGlobale:t398 val_AddSpese:n code_Listino:t code_Agente:t412 RiferimentoOrdine:t418
  code_CondizionePagamento:t462 code_Banca:t470 code_BancaAzienda:t476 val_RaggruppamentoDdT:n val_DdTFatturare:n
  code_CondizioneConsegna:t1454 AspettoBeni:t482 NumeroColli:n512 Peso:t544 Volume:t552 val_AddettoTrasporto:?
  RiferimentoVettore:t1580 code_Vettore1:t code_Vettore2:t SpeseImballo:f692 SpeseTrasporto:f708 SpeseIncasso:f724
  SpeseVarie:f740 SpeseBolli:f756 DataInizioTrasp:d764 OraInizioTrasp:t code_CausaleMagazzino:t770
  CausaleTrasporto:t774 code_TitDepEntrata:? code_TitDepUscita:? Note:t812 RifAggiuntivo1:t1460 RifAggiuntivo2:t1500
  RifTracciabilita:t1622 code_Valuta:t DataCambio:d36 CoefficienteCambio:? code_CausContabile:t896 AnNumDocPA:t900
  Caparra:f1076 Contrassegno:f1092 Interessi:f1108 CostoRifTot:t ImportoRitenuta:t TotaleImponibile:f1124
  TotaleIVA:f1140 TotaleDocumento:f1156 FlagsStato:? val_FatturaDifferita:? val_StatoDocumento:? val_StatoFido:?
  val_IntraCEE:n code_AccordoQuadro:t1434 val_ModalitaTrasporto:n DataEffCons:d1620 NumIntCaricoScarico:?
  CodUnivocoUfficio:t1666 NumProgInvioFE:n1662 NFattNCperDdt:n1388 SuffNFattNCperDdt:t1392 code_Esercizio:?
  code_Azienda:t @notes:t
QX_DocumentiFiscali/@rows QX_RigheDocFiscali DBRI
  NumeroRiga:n4 code_Articolo:t10 DescArticolo:t26 code_RigheUnitaMisura:? Quantita:f70 ValoreUnitario:f84 Sconto:t92
  code_AliquotaIVA:t104 code_SottRicavo:t108 code_Agente:t130 ProvvigioneFissa:f134 ProvvigioneVariabile:f138
  RiferimentoInterno:t148 ValoreUnitarioNetto:f192 ValoreUnitNettoVC:f192 QtaFiscale:f200 ValoreUnitarioFiscale:f214
  ValoreUnitIVAInclusa:f230 PrezzoVendita:f282 PrezzoAcquisto:f266 CostoRiferimento:f314 code_RigaOrdineCliente:?
  code_AccordoQuadro:t290
QX_DocumentiFiscali/@rows/@QX_RigheMovimentiLotti QX_RigheMovimentiLotti DBRT
  code_Lotto:n6 Quantita:f10
QX_DocumentiFiscali/@QX_ScadenzeDocFiscali QX_ScadenzeDocFiscali DBDF
  NumeroRiga:? Data:d1168 Importo:f1178
QX_CodiciFissi1 QX_CodiciFissi2 TBXF
  @numrec:n QX_CodiciFissi1.code_ClienteRiep1:t26 QX_CodiciFissi1.code_ClienteRiep2:t36
  QX_CodiciFissi1.code_ClienteRiep3:t46 QX_CodiciFissi1.code_ClienteRiep4:t56 QX_CodiciFissi1.code_ClienteRiep5:t66
  QX_CodiciFissi1.code_FornitoreRiep1:t76 QX_CodiciFissi1.code_FornitoreRiep2:t86
  QX_CodiciFissi1.code_FornitoreRiep3:t96 QX_CodiciFissi1.code_FornitoreRiep4:t106
  QX_CodiciFissi1.code_FornitoreRiep5:t116 QX_CodiciFissi1.code_SottocontoIVAVendite:t126
  QX_CodiciFissi1.code_SottocontoIVAAcquisti:t136 QX_CodiciFissi1.code_SottIVACorrispettivi:t146
  QX_CodiciFissi1.code_SottIVASospensione:t156 QX_CodiciFissi1.code_SottIVAVendIntraCEE:t166
  QX_CodiciFissi1.code_SottIVAAcqIntraCEE:t176 QX_CodiciFissi1.code_SottIVASplitPay:t456
  QX_CodiciFissi1.code_SottCassaCorr:t202 QX_CodiciFissi1.code_SottIncassoAuto:t216
  QX_CodiciFissi1.code_SottAbbuoniAttivi:t226 QX_CodiciFissi1.code_SottAbbuoniPassivi:t236
  QX_CodiciFissi1.code_SottStatoPatrimoniale:t254 QX_CodiciFissi1.code_SottProfittiPerdite:t264
  QX_CodiciFissi1.code_SottUtile:t274 QX_CodiciFissi1.code_SottPerdita:t284
  QX_CodiciFissi1.code_CausRegIntegrativa:t186 QX_CodiciFissi1.code_ClienteCEE:t190
  QX_CodiciFissi1.code_FornitoreDogana:t196 QX_CodiciFissi1.code_CausIncasso:t212
  QX_CodiciFissi1.code_CausAbbuoniAttivi:t246 QX_CodiciFissi1.code_CausAbbuoniPassivi:t250
  QX_CodiciFissi1.code_CausChiusPatr:t294 QX_CodiciFissi1.code_CausChiusProfittiPerdite:t298
  QX_CodiciFissi1.code_CausApertura:t302 QX_CodiciFissi1.code_CausRisultEsercizio:t306
  QX_CodiciFissi1.code_RaggrCEEAttivita:? QX_CodiciFissi1.code_RaggrCEEPassivita:?
  QX_CodiciFissi1.code_RaggrCEERiserve:? QX_CodiciFissi1.code_RaggrCEEProvStr:? code_SottSpeseImb:t602
  code_SottSpeseTrap:t612 code_SottSpeseBolli:t622 code_SottSpeseIncasso:t632 code_SottSpeseVarie:t642
  code_SottCassaAut:t652 code_SottGirocRB:t666 code_SottGirocTratte:t676 code_SottGirocRID:t698 PercMinAmm:f466
  code_CausAmmNormale:t470 code_CausAmmAnticipato:t474 code_CausAmmAccelerato:t478 code_CausVendCorrVent:t482
  code_AcquistiCorr1:t486 code_AcquistiCorr2:t496 code_AcquistiCorr3:t506 code_AcquistiCorr4:t516
  code_AcquistiCorr5:t526 code_AcquistiCorr6:t536 code_AcquistiCorr7:t546 code_AcquistiCorr8:t556
  code_AcquistiCorr9:t566 code_AcquistiCorr10:t576 code_CausMagCGIPropria:t586 code_CausMagCGITerzi:t590
  code_CausMagCaricoRettifica:t594 code_CausMagScaricoRettifica:t598 code_CausIncAut:t662 code_CausGirTratRB:t686
  code_AliquotaArt15:t690 code_CausGirRID:t694 SpeseIncRB:f860 SpeseIncTratte:f876 SpeseBolliTratte:f884
  code_CausInsoluti:t888 SpeseIncassoRID:f1060 code_CausOrdFornit:t1068 code_ClienteVendita:t1072
  code_CausVendBanco:t1078 code_CausResiBanco:t1082 code_RipartCosto:t384 code_RipartRicavo:t394
  code_SottPagNoBon:t408 code_CausPagamenti:t404 code_CausCommissioni:t418 code_SottCommissioni:t422
  code_CausRevCharge:t432 code_ClienteRevCharge:t436 code_CausAutofattura:t442 code_ClienteAutofattura:t446
  code_CausEsig12Mesi:t452 QX_CodiciFissi1.code_Azienda:t
QX_Lotti QX_Lotti DBLO
  @numrec:n Codice:n0 Identificativo:t42 code_Articolo:t26 DataProduzione:d72 DataScadenza:d74 code_Azienda:t @notes:t
QX_MovimentiLotti QX_MovimentiLotti DBML
  @numrec:n NumeroInterno:n0 DataRegistrazione:d28 val_TipoMovimento:? NumeroDDT:t30 DataDDT:d40 NumeroFatturaNC:t42
  DataFatturaNC:d52 code_ClienteFornitore:t54 code_Azienda:t @notes:t
QX_MovimentiLotti/@rows QX_RigheMovimentiLotti DBRT
  NumeroRiga:n4 code_Lotto:n6 Quantita:f10
QX_CategorieCespiti QX_CategorieCespiti TBCB
  @numrec:n Codice:t26 tra_Descrizione:t28 val_TipoCespite:n code_SottocontoCespite:t70 PercDeducibilita:f80
  PercDiminuzione:f84 PercAmmOrdinario:f88 PercAmmAnticipato:f92 PercAmmAccelerato:f96 code_SottAmmOrdinario:t100
  code_SottAmmAnticipato:t120 code_SottAmmAccelerato:t140 code_SottFondoAmmAccelerato:t150
  code_SottFondoAmmOrdinario:t110 code_SottFondoAmmAnticipato:t130 code_Azienda:t @notes:t
QX_Cespiti QX_Cespiti DBCE
  @numrec:n NumeroInterno:t Codice:? NumeroProgressivo:t tra_Descrizione:t code_CategoriaCespite:t106
  val_StatoCespite:n DataAcquisCespite:d110 NumeroDocumento:t112 code_CausaleContabile:t122 NumeroProtocolloIVA:n126
  ValoreTotaleBene:f138 ValoreDaAmmortizzare:f154 ValoreAmmortizzato:f170 ValoreNonAmmortizz:f186
  ValoreAggiornato:f202 DataElimAlienaz:d210 PercAmmFiscale:f212 AnnoPartenzaAmm:n216 PercAmmNormale:f218
  PercAmmAnticipato:f222 PercAmmAccelerato:f226 NumeroPrimaNota:n230 Gruppo:t234 Ubicazione:t236 Identificativo:t260
  code_Azienda:t @notes:t
QX_Cespiti/@rows QX_RigheCespiti DBRC
  NumeroRiga:n4 DataOperazione:d6 NumeroDocumento:t8 val_CausaleMovimento:n PercAmmOrdinario:f20 PercAmmAnticipato:f24
  PercAmmAccelerato:f28 Importo:f40 Descrizione:t48
QX_MovimentiCentriCosto QX_MovimentiCentriCosto DBMC
  @numrec:n NumeroInterno:n0 DataRegistrazione:d26 NumeroDocumento:t38 DataDocumento:d28 NumeroPrimaNota:n
  code_CausaleContabile:t34 NumeroProtocolloIVA:n48 code_ClienteFornitore:t52 code_Valuta:t DataCambio:d28
  CoefficienteCambio:n code_Azienda:t @notes:t
QX_MovimentiCentriCosto/@rows QX_RigheMovCentriCosto DBRB
  NumeroRiga:n4 code_CentroCosto:t6 code_SchedaContabile:t22 Importo:? ImportoVC:f32 Descrizione:t40
  DataInizioCompetenza:d78 DataFineCompetenza:d80 val_Ripetibile:n val_FuoriBudget:n code_Commessa:t96
  code_Contratto:t Raggruppamento:t112 Progetto:t120 NumeroAzioni:n128
QX_PartiteAperte QX_PartiteAperte DBPA
  @numrec:n NumeroInterno:n0 code_ClienteFornitore:t26 NumeroDocumento:t34 DataDocumento:d44 Anno:t32
  code_CausaleContabile:t46 code_CondizionePagamento:t54 ProtocolloIVA:n130 code_Agente:t134 code_Valuta:t
  DataCambio:d44 CoefficienteCambio:n RifTracciabilita:t368 Importo:f102 ImportoVC:f102 IVA:f86 Saldo:f118
  SaldoVC:f118 code_Azienda:t @notes:t
QX_PartiteAperte/@rows QX_ScadenzePartiteAperte
  NumeroRiga:? AnDoc:? Data:? Importo:? Pagato:? val_StatoPagamento:n
QX_PartiteAperte/@rows/@QX_PagamentiPartiteAperte QX_PagamentiPartiteAperte DBRP
  NumeroScadenza:? NumeroDocumento:t12 DataDocumento:d10 code_CausaleContabile:t22 Segno:? Importo:f34 DataCambio:d10
  CoefficienteCambio:n ImportoVC:f34 Descrizione:t42 code_Azienda:t
QX_PagamentiPartiteAperte QX_PagamentiPartiteAperte DBRP
  @numrec:n code_Scadenza:? NumeroDocumento:t12 DataDocumento:d10 code_CausaleContabile:t22 Segno:? Importo:f34
  DataCambio:d10 CoefficienteCambio:n ImportoVC:f34 Descrizione:t42 code_Azienda:t
QX_PrimaNota QX_PrimaNota DBPN
  @numrec:n NumeroInterno:n0 DataRegistrazione:d28 ProtocolloIVA:n54 code_RegistroIVA:t58 AnnoIVA:?
  code_CausaleContabile:t30 val_TipoPrimaNota:n NumeroDocumento:t34 DataDocumento:d44 DataCompetenzaIVA:d398
  code_CondizionePagamento:t46 code_ClienteFornitore:? code_FornitoreEstero:t70 FlagsStato:? code_CausaleIncasso:t92
  code_Agente:t108 TotaleImponibile:f76 TotaleImponibileVC:f76 TotaleIVA:f84 TotaleIVAVC:f84 RifTracciabilita:t334
  RifGestDoc:t374 code_VariazioneAnniPrec:n code_Valuta:? DataCambio:d28 CoefficienteCambio:? val_DocumentoEU:?
  NumIntIVADifferita:? CodiceCIG:t CodiceCUP:t code_Esercizio:? code_Azienda:t @notes:t
QX_PrimaNota/@rows QX_RighePrimaNota DBPN
  NumeroRiga:? code_SchedaContabile:? code_ClienteFornitore:? Sezione:? Importo:? ImportoVC:? Imponibile:?
  ImponibileVC:? ImportoIVA:? code_AliquotaIVA:? Descrizione:t FlagsStato:? code_CPSchedaContabile:t
  code_CPClienteFornitore:t DataInizioCompetenza:d28 DataFineCompetenza:d28 TipoCodice:? val_TipoMovPA:?
  val_TipoIncassoIVA:? val_StatoPagamento:n
QX_PrimaNota/@rows/@QX_PagamentiPartiteAperte QX_PagamentiPartiteAperte DBPN
  code_Scadenza:? NumeroDocumento:t34 DataDocumento:d44 code_CausaleContabile:t30 Segno:? Importo:? DataCambio:d44
  CoefficienteCambio:n ImportoVC:? Descrizione:t code_Azienda:t
QX_PrimaNota/@rows/@QX_RigheIVADifferita QX_RigheIVADifferita DBPN
  code_IVADifferita:n102 ImportoIVA:f84 code_Azienda:t
QX_PrimaNota/@rows/@QX_RigheMovCentriCosto QX_RigheMovCentriCosto DBRB
  NumeroRiga:n4 code_CentroCosto:t6 code_SchedaContabile:t22 Importo:? ImportoVC:f32 Descrizione:t40
  DataInizioCompetenza:d78 DataFineCompetenza:d80 val_Ripetibile:n val_FuoriBudget:n code_Commessa:t96
  code_Contratto:t Raggruppamento:t112 Progetto:t120 NumeroAzioni:n128 code_Azienda:t
QX_LiquidazioniIVA QX_LiquidazioniIVA TBLQ
  @numrec:n NumeroInterno:n0 tra_Descrizione:t26 DaData:d56 AData:d58 AnnoIVA:n60 NumeroProgressivo:n62 IVAEsigibile:?
  IVADetratta:f72 IVADebito:f80 IVACredito:f88 CreditoUtilizzatoComTrib:f96 DebitoPeriodoPrecedente:f104
  CreditoPeriodoPrecedente:f112 CreditoPortatoInDetrazione:f136 TotaleIVADovuta:f128 TotaleIVACredito:f120
  InteressiIndetraibili:f144 AccontoVersato:f152 ImportoDaVersare:f160 CreditoDisponCompensazioni:f168
  CreditoUtilCompensazioni:f176 CreditoUtilDetrazioni:f184 IVADebDifferita:f198 IVADebEsigibile:f206
  IVACredDifferita:f214 IVACredEsigibile:f222 ProgrIVAVentilata:f230 IVADiffPerCassa:f238 IVAEsigPerCassa:f246
  IVACreditoDiffPerCassa:f254 IVACredEsigPerCassa:f262 FlagsStato:n192 DataStampaDefinitiva:d196
  IVAScissionePagamenti:f270 code_Azienda:t @notes:t
QX_LiquidazioniIVA/@rows QX_RigheLiquidazioniIVA TBPI
  NumeroRiga:? code_RegistroIVA:t26 code_AliquotaIVA:t28 Imponibile:f40 ImportoIVA:f56 ImportoIVAIndetr:f72
  IVADifferita:f238 IVADifferitaCassa:f286 ImponIntraCEE:f136 ImponAutoCEE:f168 ImponibileFC:f184 ImponInversione:f254
  ImponAutoInversione:f270 ImponibileSP:f302 ImportoIVASP:f318
QX_LiquidazioniIVA/@QX_ImpCorrispVentilati QX_ImpCorrispVentilati TBIC
  NumeroRiga:? code_AliquotaIVA:t26 Imponibile:f38
QX_IVADifferita QX_IVADifferita DBFD
  @numrec:n NumeroInterno:n0 Anno:t32 NumeroDocumento:t34 DataDocumento:d44 DataIVA:d46 code_ClienteFornitore:t26
  code_CausaleContabile:t48 code_RegistroIVA:t52 Imponibile:f64 ImportoIVA:f80 SaldoIVA:f96 NumeroProtocolloIVA:n108
  val_TipoEsigibilita:? code_Azienda:t @notes:t
QX_IVADifferita/@rows QX_RigheIVADifferita DBRD
  NumeroRiga:? DataEsigibilita:d10 DataDocumento:d12 NumeroDocumento:t14 code_CausaleContabile:t24 ImportoIVA:f36
  FlagsStato:n44
QX_RigheIVADifferita QX_RigheIVADifferita DBRD
  @numrec:n key_IVADifferita:? NumeroRiga:n4 DataEsigibilita:d10 DataDocumento:d12 NumeroDocumento:t14
  code_CausaleContabile:t24 ImportoIVA:f36 code_Azienda:t
QX_ModelliIVA QX_ModelliIVA TBDP
  @numrec:n NumeroInterno:n0 val_TipoModello:n RagioneSociale:t64 Cognome:t124 Nome:t148 CodiceFiscale:t26
  PartitaIVA:t168 Anno:n180 CodiceAttivita:t508 val_ContSeparate:n val_DichGruppo:n val_EventoEccezionale:n
  CodiceFiscale2:t440 val_TipoCarica:n CodFiscDich:t522 OperazioniAttive:f198 OANonImponibili:f534 OAEsenti:f542
  OAIntraCEE:f206 OACessioneBS:f294 OperazioniPassive:f214 OPNonImponibili:f550 OPEsenti:f558 OPIntraCEE:f222
  OPCessioneBS:f302 ImpOroArgento:f230 IVAOroArgento:f238 ImponibileRottami:f566 IVARottami:f574 IVAEsigibile:f246
  IVADetratta:f254 IVADebito:f262 IVACredito:f270 val_Firmata:n CodFiscInterm:t456 NumeroCAF:t472 val_TrasmContr:n
  val_TrasmSogg:n DataPresentazione:d478 val_FirmataInt:n val_ConfermaTrasm:n code_Azienda:t @notes:t
QX_CompensiTerzi QX_CompensiTerzi DBPM
  @numrec:n NumeroInterno:n0 DataDocumento:d46 NumeroDoc:t36 DataRegistrazione:d52 DataPagamento:d48
  AnnoRiferimento:n26 AnnoCertificazione:n50 ProtocolloIVA:n28 code_CausaleCompensiTerzi:t32 code_Percipiente:t54
  NumeroRata:n60 NumeroRate:n62 Compenso:f72 SpeseNonImponibili:f88 Imponibile:f104 NonImponibili:f120
  code_AliquotaCompensiTerzi:t128 ImportoRitenuta:f140 DaPagare:f172 Pagato:f156 val_RitTitImposta:n
  NumeroBollettino:t192 DataVersamento:d202 CodiceTributo:t204 NumIntVersamento:n188 val_GestINPS:n val_GestINAIL:n
  ImponibileINPS:f226 ContributoINPS:? ContributoINPSPerc:f242 ContributoINPSCI:f258 RitenutaENASARCO:f274
  ImponibileINAIL:f296 ContributoINAIL:? ContributoINAILPerc:f316 ContributoINAILCI:f336 PercImpINAIL:f284
  PercImpINPS:f PercContrINAIL:f324 PercContrINPS:f PercContrINPSCaricoPerc:f PercContrINAILCaricoPerc:f304
  code_Azienda:t @notes:t
QX_VersamentiRit QX_VersamentiRit DBPM
  @numrec:n NumeroInterno:n0 val_LuogoVersamento:n val_TipoVersamento:n MeseCorresponsione:n186 AnnoCorresponsione:n50
  NumeroBollettino:t192 DataVersamento:d202 code_Azienda:t @notes:t
QX_VersamentiRit/@rows QX_RigheVersamentiRit DBRE
  NumeroRiga:? code_CompensoTerzi:n6 CodiceTributo:t26 code_Percipiente:t30 Importo:f18 Interessi:f44
QX_Scontrini QX_Scontrini DBSN
  @numrec:n NumeroInterno:n0 NumeroScontrino:n28 NumeroOperatore:n30 DataScontrino:d32 OraEmissione:t code_Cliente:t42
  code_Agente:t48 code_MisuratoreFiscale:? code_Sede:t val_Movimentato:? code_Azienda:t @notes:t
QX_Scontrini/@rows QX_RigheScontrini DBRS
  NumeroRiga:n4 val_OperazioneScontrino:? code_Articolo:t8 Quantita:f24 Importo:f38 Reparto:n46 PercentualeIVA:f48
  ImportoIVAEsclusa:f60 Sconto:t code_Lotto:t code_RigaOrdineCliente:?
)";
