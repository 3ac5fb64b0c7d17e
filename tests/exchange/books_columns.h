// What the program that receives the books knows of its tables: the columns in their order, and the kind of
// value in each: n a number, f a decimal in quotes, d a date, t another text, ? any of them or null.
#pragma once

#include <string_view>

inline constexpr std::string_view receivers_columns = R"(
QX_Aziende QX_Aziende
  @numrec:n Codice:t RagioneSociale:t Indirizzo:t Localita:t CAP:t Provincia:t val_Nazione:n val_CodiceISO:n
  val_PersonaFisica:n PartitaIVA:t CodiceFiscale:t Cognome:t Nome:t DataNascita:d val_Sesso:n ComuneNascita:t
  ProvinciaNascita:t val_TipoLiquidazione:n RagioneSocialeDest:t IndirizzoDest:t LocalitaDest:t CAPDest:t
  ProvinciaDest:t Email:t SitoWeb:t val_AttivitaIVA:n Telefono:t Fax:t val_RegimeFiscale:n val_StatoLiquidazione:n
  val_TipoSocieta:n val_SocioUnico:n CapitaleSociale:f ProvinciaREA:t REA:t val_CodiceISO:n
QX_Sedi QX_Sedi
  @numrec:n Codice:t code_Azienda:t val_TipoSede:n val_DestinazioneMerce:n Denominazione:t Indirizzo:t Localita:t
  CAP:t Provincia:t Telefono:t Email:t
QX_Attivita QX_Attivita
  @numrec:n NumeroInterno:? code_Azienda:t CodiceAttivita:t Descrizione:t PercProRata:f NumeroRiga:?
QX_Esercizi QX_Esercizi
  @numrec:n Codice:? DataInizio:? DataFine:? tra_Descrizione:? code_EsercizioPrecedente:? AddSaldoPrec:?
  code_Azienda:t
QX_StatoArchivi QX_StatoArchivi
  @numrec:n code_Valuta:t AutoAccordiQuadro:n AutoBancheAzienda:n AutoTitoliDeposito:n AutoCategorieCespiti:n
  AutoMagazzini:n AutoMisuratoriFiscali:n AutoTipologieDocumenti:n AutoRegistriIVA:n val_TipoContabilita:?
  AutoEsercizi:n AutoLotti:n GestioneCaricoLotti:n DataGestioneLottiCarico:d GestioneScaricoLotti:n
  DataGestioneLottiScarico:d LastPrimaNota:n DataUltimaRegistrazione:d DataUltimaRegBollato:d UltNumPagDefinitiva:n
  LastPartiteAperte:n DataUltRipresaPA:d UltimoNumCespite1:n UltimoNumCespite2:n UltimaPagBeniAmm:n AnnoIVAInCorso:n
  ImportoMinimoIVA:f CredIVAPeriodo:f CredIVAAnnuale:f CredIVAAnnualeSucc:f ImportoAccDicembre:f PercPenaleIVATrim:f
  DataUltimaLiquidazione:d LastModelliIVA:n LastLiquidazioniIVA:n UltimoNumProgrIVA:n UltimoNumProgrIVASucc:n
  LastIVADifferita:n ImportoIVADiffPeriodo:f ImportoIVAEsigPeriodo:f ImportoIVADiffProgr:f ImportoIVADiffProgrSucc:f
  ImportoIVACredDiffPer:f ImportoIVACredEsigPer:f ImportoIVACredDiffProgr:f ImportoIVACredDiffProgrSucc:f
  CreditoIVACompensazioni:f CreditoIVAUtilTributi:f CreditoIVACompLiq:f AnnoElenchiIVA:n DataAggElenchi:d
  DataFineAnalisiElenchi:d ImportoCorrVentPer:f ImportoCorrVentAnno:f ImportoIVACorrVentPer:f
  ImportoCorrVentAnnoSucc:f LastCaricoScarico:n DataCarScaDef:d UltimoAnnoInv:n LastDocumentiFiscali:n
  LastClassiSconto:n DataUltimoAggProvv:d LastProvvigioni:n DataUltStampaProvv:d LastEffetti:n DataUltimoEffetto:d
  LastOrdiniClienti:n LastPreventivi:n DataUltimoOrdCliente:d LastOrdiniFornitori:n DataUltimoOrdFornitore:d
  LastScontrini:n NumScontrinoDef:n NumScontrinoEmesso:n DataUltScontrinoEmesso:d DataUltimoMovCentriCosto:d
  LastRipartCentriCosto:n LastMovimentiCentriCosto:n DataInizioGestCentriCosto:d LastAggrCentriCosto:n
  LastMovimentiLotti:n DataUltCessIntrastat:d DataUltAcqIntrastat:d val_NumDecimaliQta:n val_Valori:n
  val_ValoriUnitari:n SimboloValuta:? LastAccordiQuadro:n LastClientiFornitori:n LastArticoli:n LastPercipienti:n
  LastLotti:n GiornoFissoScadenza:n GirocPortEffetti:n SottocontoBanca:n ChiusuraFatture:n SeparatoriSchede:n
  val_CifreMastro:? val_CifreConto:? PassContabilita:n GestCentriCosto:n AvvertimentoCDC:n Barcode:n CodiceArticolo:n
  CodiceAlternativo:n AltezzaImgWeb:n LarghezzaImgWeb:n ArrotPrezzoVendita:n ArrotAlle:f ArrotPrezzoIVAInclusa:n
  StampaDescAgg:n AggPrezzoAcquisto:n CodArtFornCodAlt:n AggListini:n AggPrezzoVendita:n DescrPadre:n PrezziFissiKit:n
  val_CalcoloPV:? code_InsDocFiscale:t VerificaCFPIVADocFisc:n CalcSottQta:n CalcPesoColli:n val_AgenteAbbinato:?
  AddebitoSpeseAliquota:? val_TipoCalcoloProvv:? code_AliquotaIVA:t FidoAttiva:n ConsolidaEffetti:n AgenteDestino:n
  val_ModoRichiamoOrdineC:? VerificaCFPIVAOrdCl:n ConfermaOrdineOC:n GiacenzeInEvasione:n ProponiTutteRighe:n
  ConsolidaRigheOC:n RifNumInterno:? RifNumProgressivo:? RifDataOrdine:? RifOrdCliente:? val_ModoRichiamoOrdineF:?
  VerificaCFPIVAOrdForn:n ConfermaOrdineOF:n ConsolidaRigheOF:n val_TipoPrezzoProposto:? val_TipoPrezzoCassa:?
  code_Listino:? val_TipoCodiceCassa:? DescrizioneEstesa:n CodiciBilancia:n NoScontrini:n NormalizzaCodici:n
  LottiMatricole:n LottiDocFisc:? ObbligoDataScadenza:n ObbligoDataProduzione:n EsistenzaLottoScarico:n
  ControlloDataScad:n VerificaGiacenzaLotto:n RigheLottiDifferita:n AddSpeseTrasporto:? code_BancaAzienda:t
  UltimoNumInvioFE:n DichiarazioneIntento:? code_Azienda:t
QX_Utenti QX_Utenti
  @numrec:n NickName:t NomeCompleto:t ParolaChiave:?
QX_Valute QX_Valute
  @numrec:n Codice:t Descrizione:t Abbreviazione:t Simbolo:t
QX_TassiCambio QX_TassiCambio
  @numrec:n code_ValutaDa:t code_ValutaA:t TassoCambio:f Arrotondamento:f TSUltimaVariazione:?
QX_AliquoteIVA QX_AliquoteIVA
  @numrec:n Codice:t tra_Descrizione:t PercentualeIVA:f PercentualeIndetraibile:f val_RiferimentoElencoIVA:?
  val_RichiedeInvCont:n RiferimentoNormativo:t @notes:t
QX_AliquoteCompensiTerzi QX_AliquoteCompensiTerzi
  @numrec:n Codice:t tra_Descrizione:t PercentualeAliquota:f @notes:t
QX_CausaliCompensiTerzi QX_CausaliCompensiTerzi
  @numrec:n Codice:t tra_Descrizione:t SiglaFiscale:t val_TipoQuadro:n CodiceTributo:t code_AliquotaCompensiTerzi:t
  CodiceGruppoTributo:t PercentualeImponibile:f val_GestioneINPS:n PercImponibileINPS:f PercContributoINPS:f
  PercContributoINPSCaricoPerc:f @notes:t
QX_Sconti QX_Sconti
  @numrec:n Codice:t Descrizione:t @notes:t
QX_Vettori QX_Vettori
  @numrec:n Codice:t Descrizione:t Telefono:t Fax:t Note:t Indirizzo:t Localita:t CAP:t Provincia:t val_Nazione:n
  val_CodiceISO:n PartitaIVA:t CodiceFiscale:t NumIscrizioneAlbo:t @notes:t
QX_CondizioniConsegna QX_CondizioniConsegna
  @numrec:n Codice:t Descrizione:t DescrizioneEstesa:t val_CodiceIncoterm:n @notes:t
QX_CondizioniPagamento QX_CondizioniPagamento
  @numrec:n Codice:t tra_Descrizione:t val_TipologiaPagamento:? NumeroRate:n val_TipologiaScadenza:n
  val_TipologiaGiornoFisso:n GiornoFisso:n val_Mese1:? val_Mese2:? Sconto:t Intervallo:n PrimaRata:n
  val_TipologiaCalcoloRate:? val_RipartizioneIVA:? RipartizioniImponibile:? @notes:t
QX_CondizioniPagamento/@rows QX_RigheCondizioniPagamento
  NumeroRiga:? Intervallo:n PercImporto:f
QX_CategorieProvvigionali QX_CategorieProvvigionali
  @numrec:n Codice:t tra_Descrizione:t ProvvigioneBase:f Ricarico:t ScontoMassimo:? RicaricoMinimo:t RicaricoMassimo:t
  ProvvigioneMinima:f ProvvigioneMassima:f code_Azienda:? @notes:t
QX_CategorieProvvigionali/@rows QX_RigheCatProvvigionali
  NumeroRiga:? Sconto:t Provvigione:f
QX_TipologieDocumenti QX_TipologieDocumenti
  @numrec:n Codice:t tra_Descrizione:t Suffisso:t val_TipoDocumento:? NumeroStampante:n NumeroCopie:n
  code_CausaleMagazzino:t code_CausaleContabile:t code_Azienda:t @notes:t
QX_TipologieDocumenti/@rows QX_RigheTipologieDocumenti
  NumeroRiga:? UltimoNumConfermato:? DataUltimoDocConfermato:? code_Esercizio:?
QX_RaggruppamentoConti QX_RaggruppamentoConti
  @numrec:n Codice:t tra_Descrizione:t code_Azienda:? @notes:t
QX_CentriCosto QX_CentriCosto
  @numrec:n Codice:t tra_Descrizione:t val_TipoCosto:n QuotaPartecipazione:f val_TipoProprieta:n DescrizioneAgg:t
  Note:t code_Azienda:? @notes:t
QX_Commesse QX_Commesse
  @numrec:n Codice:t tra_Descrizione:t Note:t code_Azienda:? @notes:t
QX_GruppiClientiFornitori QX_GruppiClientiFornitori
  @numrec:n Codice:t tra_Descrizione:t val_TipoGruppo:n code_GruppoClienteFornitore:? code_Azienda:? @notes:t
QX_SchedeContabili QX_SchedeContabili
  @numrec:n Codice:t tra_Descrizione:t val_TipoScheda:n val_TipoMastro:n val_TipoMovimentazione:n
  code_RaggruppamentoConti:t val_ModificaCespiti:n code_RaggruppamentoCEE:t code_RaggruppamentoCEEAlt:t
  code_RipartizioneCentriCosto:t code_Azienda:? @notes:t
QX_SchedeContabili/@QX_ProgressiviSchedeCont QX_ProgressiviSchedeCont
  SaldoEsPreCEE:? code_Esercizio:? code_Azienda:t
QX_CategorieMerceologiche QX_CategorieMerceologiche
  @numrec:n Codice:t tra_Descrizione:t code_SottocontoVendita:t code_SottocontoAcquisto:t PercProvvigioni:f Ricarico:t
  RepartoPOS:n val_GestioneLotti:n code_GruppoCategorie:? val_TipoScheda:n CodiceAlternativo:t code_Azienda:? @notes:t
QX_CategorieQuarvel QX_CategorieQuarvel
  @numrec:n Codice:t tra_Descrizione:t code_CategoriaMerceologica:t code_Azienda:? @notes:t
QX_TipologieProdotti QX_TipologieProdotti
  @numrec:n Codice:t tra_Descrizione:t code_Azienda:? @notes:t
QX_Magazzini QX_Magazzini
  @numrec:n Codice:t Descrizione:t val_Fiscale:n code_Azienda:t @notes:t
QX_TitoliDeposito QX_TitoliDeposito
  @numrec:n Codice:? Descrizione:t val_TipoDeposito:n val_TipoMerce:n code_Magazzino:t code_Azienda:t @notes:t
QX_CausaliMagazzino QX_CausaliMagazzino
  @numrec:n Codice:t tra_Descrizione:t val_TipoMerce:n val_TipoCausale:? code_TitDepUscita:? code_TitDepEntrata:?
  CausaleTrasporto:t val_DdTFatturare:n val_NaturaTransazione:n code_Azienda:t @notes:t
QX_RegistriIVA QX_RegistriIVA
  @numrec:n Codice:t Descrizione:t val_RegistroIVA:n UPAcquisito:n DataUPAcquisito:d UPAnnoIVASuccessivo:n
  DataUPAnnoIVASuccessivo:d UPStampato:n DataUPStampato:d UltimaPaginaStampata:n code_Attivita:? code_Azienda:t
  @notes:t
QX_CausaliContabili QX_CausaliContabili
  @numrec:n Codice:t tra_Descrizione:t DescrizionePN:t val_TipoCausale:? val_TipoGestPA:? val_TipoGestIVA:n
  val_Incremento:n code_RegistroIVA:t code_Azienda:t @notes:t
QX_CausaliContabili/@rows QX_RigheCausaliContabili
  NumeroRiga:? TipoCodice:? code_SchedaContabile:? code_ClienteFornitore:?
QX_RaggruppamentoCEE QX_RaggruppamentoCEE
  @numrec:n Codice:t tra_Descrizione:? val_TipoScheda:? val_TipoGruppo:? SequenzaStampa:? Livello:? ElementoXBRL:t
  Formattazione:t code_Azienda:? @notes:t
QX_RaggruppamentoCEE/@rows QX_RigheRaggruppamentoCEE
  NumeroRiga:? code_RaggruppamentoOP:? val_Operazione:?
QX_UnitaMisura QX_UnitaMisura
  @numrec:n Codice:? tra_Descrizione:?
QX_UnitaMisura/@rows QX_RigheUnitaMisura
  Abbreviazione:? CoefficienteConversione:? val_UnitaMisFiscale:?
QX_Produttori QX_Produttori
  @numrec:n Codice:t RagioneSociale:t @notes:t
QX_Articoli QX_Articoli
  @numrec:n val_Tipo:? Codice:t tra_Descrizione:t tra_DescrizioneEstesa:t tra_DescrizioneScontrino:t
  code_UnitaMisura:? code_CodicePrimario:? BarCode:t CodiceAlternativo:t CodiceQuarvel:t code_CategoriaMerceologica:t
  code_Tipologia:t code_AliquotaIVA:t Ubicazione:t PrezzoCatalogo:f code_Fornitore:t ScontoFornitore:t
  PrezzoAcquisto:f DataCondizioni:d CodiceArticoloFornitore:t Ricarico:t PrezzoVendita:f ScontoPromozionale:t
  PrezzoIVAInclusa:f QtaMinimaAcquisto:f QtaMinimaVendita:f Altezza:f Larghezza:f Profondita:f CodiceCapoGruppo:t
  val_InConfezione:n QtaInConfezione:n TempoRiordinoPrev:n TempoRiordinoEff:n NumeroColli:n Peso:f Note:t
  code_ContropartitaVendita:t code_ContropartitaAcquisto:t val_FmtEtkVetrina:n val_PrezzoAlPeso:n
  val_StampaEtichetta:n val_GestioneFiscale:n val_GestioneMagazzino:n val_StampaListino:n code_Agente:t
  ProvvigionePerc:f code_CategoriaProvvigionale:t code_Produttore:t val_GestioneLotti:n URI_Immagine:t
  val_GestioneWeb:n val_Obsoleto:n SpeseTrasporto:f PeriodoAnalisiFIFO:n CodiceTaric:t val_CodiceISOPaese:n
  CoefficienteMassaNetta:f PrezzoListinoFuturo:f DataListinoFuturo:d PrezzoPromAcquisto:f DataInizioPromAcquisto:d
  DataFinePromAcquisto:d PrezzoPromVendita:f DataInizioPromVendita:d DataFinePromVendita:d DescrizioneInLingua:t
  ProvinciaOrigine:t code_Azienda:? @notes:t
QX_Articoli/@QX_DatiArticoliMagazzino QX_DatiArticoliMagazzino
  code_Magazzino:t QuantitaMinima:f QuantitaMassima:f code_Azienda:t
QX_Articoli/@QX_PartiArticoli QX_PartiArticoli
  NumeroRiga:n code_Articolo:t code_RigheUnitaMisura:? Quantita:f PrezzoUnitario:f Sconto:t
QX_RipartCentriCosto QX_RipartCentriCosto
  @numrec:n Codice:t Descrizione:t code_Azienda:t @notes:t
QX_RipartCentriCosto/@rows QX_RigheRipCentriCosto
  NumeroRiga:n code_CentroCosto:t Percentuale:f
QX_AggrCentriCosto QX_AggrCentriCosto
  @numrec:n Codice:t tra_Descrizione:t code_Azienda:t @notes:t
QX_AggrCentriCosto/@rows QX_RigheAggrCentriCosto
  NumeroRiga:n val_TipoCodice:n code_CentroCosto:t code_RigaAggregazione:t Percentuale:f
QX_ClassiSconto QX_ClassiSconto
  @numrec:n NumeroInterno:n code_ClienteFornitore:t code_GruppoClienteFornitore:t val_ClasseSconto:? code_Valuta:t
  code_Azienda:t @notes:t
QX_ClassiSconto/@rows QX_RigheClassiSconto
  NumeroRiga:n code_CategoriaMerceologica:t code_Articolo:t Sconto:t code_Produttore:t PrezzoNetto:f
QX_Listini QX_Listini
  @numrec:n Codice:? tra_Descrizione:? val_Listino:n code_Listino:t Scostamento:t code_Valuta:t code_Azienda:?
  @notes:t
QX_ClientiFornitori QX_ClientiFornitori
  @numrec:n Tipo:? Codice:t RagioneSociale:t Indirizzo:t Localita:t CAP:t Provincia:t val_Regione:? val_Nazione:n
  code_Zona:t Telefono:t Fax:t IndirizzoEmail:t val_PersonaFisica:n code_GruppoClienteFornitore:t val_CodiceISO:n
  PartitaIVA:t CodiceFiscale:t code_CondizionePagamento:t code_Banca:t ContoCorrente:t code_Agente:t
  code_AliquotaIVA:t code_Sconto:t val_AddebitoSpese:n val_RaggruppamentoDdT:n code_Listino:t code_Valuta:t
  SottRiepilogativo:? Note:t code_ClienteFornitore:t code_SchedContCliente:t val_AllegatiIVA:n code_Vettore:t
  code_CondizioneConsegna:t val_AddebitoImballo:n SpeseTrasporto:f val_Percipiente:n RiferimentoInterno:t
  ParolaChiave:t val_AbilitaSitoInternet:n CIN:t val_AbilitaRID:n val_ModalitaTrasporto:n CodiceAlternativo:t
  NoteVettore:t val_ModalitaInvio:n val_SoggettoPrivato:n ControlloIBAN:t RifAggiuntivo1:t RifAggiuntivo2:t
  RifAggiuntivo3:t val_EsclusoOpIVARil:n val_TipoContrOpIVARil:n Cognome:t Nome:t val_Sesso:n DataNascita:d
  ComuneNascita:t ProvinciaNascita:t CodStatoEstero:t CodUnivocoUfficio:t code_Azienda:? @notes:t
QX_ClientiFornitori/@QX_DatiCliForAzienda QX_DatiCliForAzienda
  code_BancaAzienda:t code_Azienda:t
QX_Indirizzi QX_Indirizzi
  @numrec:n code_ClienteFornitore:t val_TipoIndirizzo:? Codice:? RagioneSociale:? Indirizzo:? Localita:? CAP:?
  Provincia:? val_Regione:? val_Nazione:? RifAggiuntivo2:? RifAggiuntivo3:? code_Azienda:?
QX_Contatti QX_Contatti
  @numrec:n Codice:t code_ClienteFornitore:t code_Indirizzo:t Contatto:? TelefonoContatto:? EmailContatto:t
  RifAggiuntivo1:? RifAggiuntivo2:? NumeroRiga:? code_Azienda:?
QX_Prezzi QX_Prezzi
  @numrec:n code_Listino:? code_Articolo:? Prezzo:f code_Azienda:?
QX_DatiInventario QX_DatiInventario
  @numrec:n NumeroInterno:t Codice:t tra_Descrizione:t code_CategoriaMerceologica:? code_Azienda:t @notes:t
QX_DatiInventario/@rows QX_RigheDatiInventario
  NumeroRiga:? Anno:? QtaCarico:f QtaScarico:f QtaRimanenza:f ValoreUnitMedio:f ValoreUnitUltimoCosto:f
QX_ArticoliIndesiderati QX_ArticoliIndesiderati
  @numrec:n Codice:t tra_Descrizione:t code_UnitaMisura:t BarCode:t code_CategoriaMerceologica:t code_AliquotaIVA:t
  PrezzoCatalogo:f ScontoFornitore:t PrezzoAcquisto:f DataCondizioni:d CodiceArticoloFornitore:t code_Produttore:t
  code_Azienda:t @notes:t
QX_Banche QX_Banche
  @numrec:n Codice:t Descrizione:t Indirizzo:t CAP:t Localita:t Provincia:t val_Nazione:n Note:t ABI:t CAB:t Gruppo:t
  CodiceNazione:t SWIFT:t @notes:t
QX_BancheAzienda QX_BancheAzienda
  @numrec:n Codice:t Descrizione:t code_Banca:t Telefono:t Fax:t ContoCorrente:t SIA:t SalvoBuonFineConcesso:f
  SalvoBuonFineUtilizzato:f ScontoConcesso:f ScontoUtilizzato:f NGiorniDispDopoIncasso:n NGiorniDispSalvoBuonFine:n
  NGiorniDispAlloSconto:n ImportoAffidatoInCC:f ImportoAffPortEffetti:f ImportoProgrEffetti:f code_SchedContBanca:t
  code_SchedContEffDopoIncasso:t code_SchedContBancaSBF:t Note:t TassiInteressiCredito:f TassiInterDebGarantito:f
  TassiInteressiDebScoperto:f CommissioniMaxScoperto:f SpesePerOperazione:f SpesePerBonifici:f SpeseBolli:f
  SpeseTenutaConto:f SpeseChiusuraLiquid:f NGiorniValutaContante:n NGGValutaSuPiazza:n NGGValutaFuoriPiazza:n
  CommissioniIncassiEffetti:f CommissioniDistintaEffetti:f SpeseEffettiInsoluti:f SpeseDistintaEffettiInsoluti:f
  val_PresentazioneEffetti:n CIN:t SpeseBonificiCBI:f ControlloIBAN:t IBAN:? code_Azienda:t @notes:t
QX_Percipienti QX_Percipienti
  @numrec:n Codice:t Titolo:t Cognome:t Nome:t DataNascita:d val_Sesso:n val_PersonaFisica:n LuogoNascita:t
  ProvinciaNascita:t Indirizzo:t Localita:t CAP:t Provincia:t val_ResEstero:n CodPaeseEstero:t PaeseEstero:t
  CodiceFiscalePE:t val_CodiceISO:n CodiceFiscale:t val_Nazione:n PartitaIVA:t Telefono:t Fax:t code_Fornitore:t
  code_CausaleCompensiTerzi:t code_Banca:t ContoCorrente:t IntestazioneCC:t val_TipoCertificazione:n code_Azienda:?
  @notes:t
QX_MisuratoriFiscali QX_MisuratoriFiscali
  @numrec:n Codice:t Descrizione:t code_ClienteFornitore:t code_CausaleVendita:t code_CausaleReso:t
  UltimoPLUTrasmesso:n UltimoScontrinoEmesso:n DataUltimoScontrinoEmesso:d code_Azienda:t @notes:t
QX_AccordiQuadro QX_AccordiQuadro
  @numrec:n Codice:t Descrizione:t code_Cliente:t code_Fornitore:t DataInizioValidita:d DataFineValidita:d
  RiferimentoFornitore:t Gruppo:t code_Valuta:t code_Azienda:t @notes:t
QX_AccordiQuadro/@rows QX_RigheAccordiQuadro
  NumeroRiga:n code_Articolo:t Quantita:f PrezzoAcquisto:f ScontoAcquisto:t PrezzoVendita:f ScontoVendita:t
QX_Effetti QX_Effetti
  @numrec:n NumeroInterno:n StatoEffetto:n DataScadenza:d code_Cliente:t code_Banca:t code_BancaAzienda:t
  NumeroAssegnazone:n DataAssegnazione:d val_TipoEffetto:n val_TipoPresentazione:n Importo:f DataDisponibilita:d
  DataRegistrazionePN:d RifTracciabilita:t code_Azienda:t @notes:t
QX_Effetti/@rows QX_RigheEffetti
  NumeroRiga:? NumeroFattura:t DataFattura:d TotaleFattura:f ImportoScadenza:f
QX_Provvigioni QX_Provvigioni
  @numrec:n NumeroInterno:n code_Agente:t Anno:n NumeroDocumento:t DataDocumento:d code_Articolo:? DescrizioneRiga:t
  Quantita:f PrezzoUnitario:f Sconto:t PercProvvFisse:f PercProvvVariabili:f code_Cliente:t code_CausaleMagazzino:t
  ScontoGlobale:t ValoreUnitario:f ValoreProvvFisse:f ValoreProvvVariabili:f code_SottocontoVendita:t val_Stato:n
  PercentualeMaturata:n val_PartitaChiusa:n ImportoProvvMaturato:? ImportoProvvCorrisposto:? ImportoProvvDaPagare:?
  code_Azienda:t @notes:t
QX_Agenti QX_Agenti
  @numrec:n Codice:t RagioneSociale:t Indirizzo:t Localita:t CAP:t Provincia:t val_Nazione:n PartitaIVA:t
  val_CodiceISO:n CodiceFiscale:t LuogoNascita:t DataNascita:d val_TipoAgente:n val_Dipendenti:n PosizioneEnasarco:t
  code_CategoriaProvvigionale:t PercentualeProvvigioni:f code_Agente:t Livello:n code_Azienda:? @notes:t
QX_Zone QX_Zone
  @numrec:n Codice:t Descrizione:t code_Agente:t code_Azienda:? @notes:t
QX_CaricoScarico QX_CaricoScarico
  @numrec:n NumeroInterno:n DataRegistrazione:d code_CausaleMagazzino:t NumeroDDT:t DataDDT:d NumeroFatturaNC:t
  DataFatturaNC:d code_TitDepUscita:? code_TitDepEntrata:? code_ClienteFornitore:t code_Indirizzo:t code_Zona:t
  code_Agente:t code_DocumentoFiscale:n FlagsStato:n val_TipoMovimento:? code_AccordoQuadro:t
  DataCompetenzaContabile:d SpeseTrasporto:f NumeroPrimaNota:n val_IntraCEE:n val_ModalitaTrasporto:n
  code_CondizionePagamento:t code_CondizioneConsegna:t code_Valuta:t DataCambio:d code_Esercizio:? code_Azienda:t
  @notes:t
QX_CaricoScarico/@rows QX_RigheCaricoScarico
  NumeroRiga:n code_Articolo:t code_RigheUnitaMisura:? Quantita:f ValoreUnitario:f ValoreUnitarioNetto:f
  ValoreUnitNettoVC:f QuantitaFiscale:f ValoreUnitarioFiscale:f code_RigaOrdineCliente:? code_RigaOrdineFornitore:?
  code_Agente:t ProvvigioneFissa:f ProvvigioneVariabile:f ValoreUnitIVAInclusa:f code_AliquotaIVA:t FlagsStato:n
  RiferimentoInterno:t code_AccordoQuadro:t
QX_CaricoScarico/@rows/@QX_RigheMovimentiLotti QX_RigheMovimentiLotti
  code_Lotto:n Quantita:f
QX_OrdiniClienti QX_OrdiniClienti
  @numrec:n NumeroInterno:n code_Tipologia:t code_TipologiaDF:t val_Stato:? NumeroProgressivo:n Suffisso:t
  DataOrdine:d code_Cliente:t RagioneSociale:t Indirizzo:t Localita:t CAP:t val_Nazione:? Provincia:t PartitaIVA:t
  code_Indirizzo:t RagSoc_Dest:t Indirizzo_Dest:t Localita_Dest:t CAP_Dest:t Provincia_Dest:t val_NazioneDest:?
  ScontoGlobale:t val_AddSpese:n code_Listino:t code_Agente:t RiferimentoOrdine:t code_CondizionePagamento:t
  code_Banca:t code_BancaAzienda:t val_RaggruppamentoDdT:n val_DdTFatturare:n code_CondizioneConsegna:t AspettoBeni:t
  NumeroColli:n Peso:t Volume:t val_AddettoTrasporto:? code_Vettore1:t code_Vettore2:t SpeseImballo:f SpeseTrasporto:f
  SpeseIncasso:f SpeseVarie:f SpeseBolli:f code_CausaleMagazzino:t CausaleTrasporto:t code_TitDepEntrata:?
  code_TitDepUscita:? Note:? RifAggiuntivo1:? RifAggiuntivo2:t RifTracciabilita:t Ticket:? code_Valuta:t DataCambio:d
  CoefficienteCambio:? val_EvasParziale:n val_TipoEvasione:n DataPrevConsegna:d DataPrevInstallazione:d
  DataProtCliente:d QtaObsoleti:f val_RaggrupOrdini:n code_CausContabile:t AnNumDocPA:t NIFattAcconto:n NFattAcconto:n
  SuffAcconto:t DataAcconto:d ImponibileAcconto:f code_AliqAcconto1:t IVAAcconto:f NIFattAcconto2:n NFattAcconto2:n
  SuffAcconto2:t DataAcconto2:d ImponibileAcconto2:f code_AliqAcconto2:t IVAAcconto2:f DataRiesameISO:d
  val_EsitoRiesame:n AzioniCorrettive:t DataRiesameISO2:d val_EsitoRiesame2:n RiferimentoWeb:t val_NotaVariazAP:n
  PercRitenuta:f ImportoRitenuta:f Caparra:f Contrassegno:f val_StatoFido:? val_IntraCEE:n code_AccordoQuadro:t
  val_ModalitaTrasporto:n TotaleImponibile:? TotaleIVA:? TotaleDocumento:? NumIntOrdForn:? CodUnivocoUfficio:t Email:?
  Telefono:? Referente:? NumProgConsegna:? DataMaxInstallazione:? val_Sospeso:? val_RichiestoCollaudo:? code_Azienda:t
  @notes:t
QX_OrdiniClienti/@rows QX_RigheOrdiniClienti
  NumeroRiga:n code_Articolo:t DescArticolo:t code_RigheUnitaMisura:? Quantita:f ValoreUnitario:f Sconto:t
  code_AliquotaIVA:t code_SottRicavo:t code_Agente:t ProvvigioneFissa:f ProvvigioneVariabile:f RiferimentoInterno:t
  ValoreUnitarioNetto:f ValoreUnitNettoVC:f QtaFiscale:f ValoreUnitarioFiscale:f ValoreUnitIVAInclusa:f
  PrezzoVendita:f PrezzoAcquisto:f CostoRiferimento:f DataPrevConsegna:d QtaEvasa:f QtaNonEvadibile:f QtaEvRipresa:f
  TotRigaScont:f code_AccordoQuadro:t val_StatoRiga:?
QX_OrdiniFornitori QX_OrdiniFornitori
  @numrec:n NumeroInterno:n code_Tipologia:t val_Stato:? NumeroProgressivo:n Suffisso:t DataOrdine:d code_Fornitore:t
  DenominazioneFornitore:t IndirizzoFornitore:t LocalitaFornitore:t CAPFornitore:t val_NazioneFornitore:?
  ProvinciaFornitore:t PartitaIVAFornitore:t code_ClienteFatt:t DenominazioneFatt:t IndirizzoFatt:t LocalitaFatt:t
  CAPFatt:t ProvinciaFatt:t val_NazioneFatt:? code_ClienteConsDir:? DenominazioneConsDir:? IndirizzoConsDir:?
  LocalitaConsDir:? CAPConsDir:? ProvinciaConsDir:? val_NazioneConsDir:? code_IndirizzoDestinazione:t
  DenominazioneDestinazione:t IndirizzoDest:t LocalitaDest:t CAPDest:t ProvinciaDest:t val_NazioneDest:?
  ScontoGlobale:t val_AddSpese:n code_Listino:t code_CondizionePagamento:t code_Banca:t code_BancaAzienda:t
  code_CondizioneConsegna:t val_AddettoTrasporto:? code_Vettore1:t code_Vettore2:? SpeseImballo:f SpeseTrasporto:f
  SpeseIncasso:f SpeseVarie:f code_CausaleMagazzino:t code_TitDepEntrata:? code_TitDepUscita:? Note:t code_Valuta:t
  DataCambio:d CoefficienteCambio:? DataPrevConsegna:d code_CausContabile:t AnNumDocPA:t TotaleImponibile:?
  TotaleIVA:? TotaleDocumento:? code_AccordoQuadro:t val_ModalitaTrasporto:n val_EvasParziale:n code_Azienda:t
  @notes:t
QX_OrdiniFornitori/@rows QX_RigheOrdiniFornitori
  NumeroRiga:n code_Articolo:t DescArticolo:t code_RigheUnitaMisura:? Quantita:f ValoreUnitario:f Sconto:t
  code_AliquotaIVA:t code_ContropartitaContabile:t RiferimentoInterno:t ValoreUnitarioNetto:f ValoreUnitNettoVC:f
  QtaFiscale:f ValUnitarioFiscale:f ValoreUnitIVAInclusa:f DataPrevConsegna:d QtaEvasa:f QtaNonEvadibile:f
  QtaEvRipresa:f TotRigaScont:f code_AccordoQuadro:t val_StatoRiga:?
QX_DocumentiFiscali QX_DocumentiFiscali
  @numrec:n NumeroInterno:n code_Tipologia:t NumeroProgressivo:n Suffisso:t DataDocumento:d code_Cliente:t
  RagioneSociale:t Indirizzo:t Localita:t CAP:t Provincia:t val_Nazione:? PartitaIVA:t code_Indirizzo:t RagSoc_Dest:t
  Indirizzo_Dest:t Localita_Dest:t CAP_Dest:t Provincia_Dest:t val_NazioneDest:? ScontoGlobale:t val_AddSpese:n
  code_Listino:t code_Agente:t RiferimentoOrdine:t code_CondizionePagamento:t code_Banca:t code_BancaAzienda:t
  val_RaggruppamentoDdT:n val_DdTFatturare:n code_CondizioneConsegna:t AspettoBeni:t NumeroColli:n Peso:t Volume:t
  val_AddettoTrasporto:? RiferimentoVettore:t code_Vettore1:t code_Vettore2:t SpeseImballo:f SpeseTrasporto:f
  SpeseIncasso:f SpeseVarie:f SpeseBolli:f DataInizioTrasp:d OraInizioTrasp:t code_CausaleMagazzino:t
  CausaleTrasporto:t code_TitDepEntrata:? code_TitDepUscita:? Note:t RifAggiuntivo1:t RifAggiuntivo2:t
  RifTracciabilita:t code_Valuta:t DataCambio:d CoefficienteCambio:? code_CausContabile:t AnNumDocPA:t Caparra:f
  Contrassegno:f Interessi:f CostoRifTot:t ImportoRitenuta:t TotaleImponibile:f TotaleIVA:f TotaleDocumento:f
  FlagsStato:? val_FatturaDifferita:? val_StatoDocumento:? val_StatoFido:? val_IntraCEE:n code_AccordoQuadro:t
  val_ModalitaTrasporto:n DataEffCons:d NumIntCaricoScarico:? CodUnivocoUfficio:t NumProgInvioFE:n NFattNCperDdt:n
  SuffNFattNCperDdt:t code_Esercizio:? code_Azienda:t @notes:t
QX_DocumentiFiscali/@rows QX_RigheDocFiscali
  NumeroRiga:n code_Articolo:t DescArticolo:t code_RigheUnitaMisura:? Quantita:f ValoreUnitario:f Sconto:t
  code_AliquotaIVA:t code_SottRicavo:t code_Agente:t ProvvigioneFissa:f ProvvigioneVariabile:f RiferimentoInterno:t
  ValoreUnitarioNetto:f ValoreUnitNettoVC:f QtaFiscale:f ValoreUnitarioFiscale:f ValoreUnitIVAInclusa:f
  PrezzoVendita:f PrezzoAcquisto:f CostoRiferimento:f code_RigaOrdineCliente:? code_AccordoQuadro:t
QX_DocumentiFiscali/@rows/@QX_RigheMovimentiLotti QX_RigheMovimentiLotti
  code_Lotto:n Quantita:f
QX_DocumentiFiscali/@QX_ScadenzeDocFiscali QX_ScadenzeDocFiscali
  NumeroRiga:? Data:d Importo:f
QX_CodiciFissi1 QX_CodiciFissi2
  @numrec:n QX_CodiciFissi1.code_ClienteRiep1:t QX_CodiciFissi1.code_ClienteRiep2:t
  QX_CodiciFissi1.code_ClienteRiep3:t QX_CodiciFissi1.code_ClienteRiep4:t QX_CodiciFissi1.code_ClienteRiep5:t
  QX_CodiciFissi1.code_FornitoreRiep1:t QX_CodiciFissi1.code_FornitoreRiep2:t QX_CodiciFissi1.code_FornitoreRiep3:t
  QX_CodiciFissi1.code_FornitoreRiep4:t QX_CodiciFissi1.code_FornitoreRiep5:t
  QX_CodiciFissi1.code_SottocontoIVAVendite:t QX_CodiciFissi1.code_SottocontoIVAAcquisti:t
  QX_CodiciFissi1.code_SottIVACorrispettivi:t QX_CodiciFissi1.code_SottIVASospensione:t
  QX_CodiciFissi1.code_SottIVAVendIntraCEE:t QX_CodiciFissi1.code_SottIVAAcqIntraCEE:t
  QX_CodiciFissi1.code_SottIVASplitPay:t QX_CodiciFissi1.code_SottCassaCorr:t QX_CodiciFissi1.code_SottIncassoAuto:t
  QX_CodiciFissi1.code_SottAbbuoniAttivi:t QX_CodiciFissi1.code_SottAbbuoniPassivi:t
  QX_CodiciFissi1.code_SottStatoPatrimoniale:t QX_CodiciFissi1.code_SottProfittiPerdite:t
  QX_CodiciFissi1.code_SottUtile:t QX_CodiciFissi1.code_SottPerdita:t QX_CodiciFissi1.code_CausRegIntegrativa:t
  QX_CodiciFissi1.code_ClienteCEE:t QX_CodiciFissi1.code_FornitoreDogana:t QX_CodiciFissi1.code_CausIncasso:t
  QX_CodiciFissi1.code_CausAbbuoniAttivi:t QX_CodiciFissi1.code_CausAbbuoniPassivi:t
  QX_CodiciFissi1.code_CausChiusPatr:t QX_CodiciFissi1.code_CausChiusProfittiPerdite:t
  QX_CodiciFissi1.code_CausApertura:t QX_CodiciFissi1.code_CausRisultEsercizio:t
  QX_CodiciFissi1.code_RaggrCEEAttivita:? QX_CodiciFissi1.code_RaggrCEEPassivita:?
  QX_CodiciFissi1.code_RaggrCEERiserve:? QX_CodiciFissi1.code_RaggrCEEProvStr:? code_SottSpeseImb:t
  code_SottSpeseTrap:t code_SottSpeseBolli:t code_SottSpeseIncasso:t code_SottSpeseVarie:t code_SottCassaAut:t
  code_SottGirocRB:t code_SottGirocTratte:t code_SottGirocRID:t PercMinAmm:f code_CausAmmNormale:t
  code_CausAmmAnticipato:t code_CausAmmAccelerato:t code_CausVendCorrVent:t code_AcquistiCorr1:t code_AcquistiCorr2:t
  code_AcquistiCorr3:t code_AcquistiCorr4:t code_AcquistiCorr5:t code_AcquistiCorr6:t code_AcquistiCorr7:t
  code_AcquistiCorr8:t code_AcquistiCorr9:t code_AcquistiCorr10:t code_CausMagCGIPropria:t code_CausMagCGITerzi:t
  code_CausMagCaricoRettifica:t code_CausMagScaricoRettifica:t code_CausIncAut:t code_CausGirTratRB:t
  code_AliquotaArt15:t code_CausGirRID:t SpeseIncRB:f SpeseIncTratte:f SpeseBolliTratte:f code_CausInsoluti:t
  SpeseIncassoRID:f code_CausOrdFornit:t code_ClienteVendita:t code_CausVendBanco:t code_CausResiBanco:t
  code_RipartCosto:t code_RipartRicavo:t code_SottPagNoBon:t code_CausPagamenti:t code_CausCommissioni:t
  code_SottCommissioni:t code_CausRevCharge:t code_ClienteRevCharge:t code_CausAutofattura:t code_ClienteAutofattura:t
  code_CausEsig12Mesi:t QX_CodiciFissi1.code_Azienda:t
QX_Lotti QX_Lotti
  @numrec:n Codice:n Identificativo:t code_Articolo:t DataProduzione:d DataScadenza:d code_Azienda:t @notes:t
QX_MovimentiLotti QX_MovimentiLotti
  @numrec:n NumeroInterno:n DataRegistrazione:d val_TipoMovimento:? NumeroDDT:t DataDDT:d NumeroFatturaNC:t
  DataFatturaNC:d code_ClienteFornitore:t code_Azienda:t @notes:t
QX_MovimentiLotti/@rows QX_RigheMovimentiLotti
  NumeroRiga:n code_Lotto:n Quantita:f
QX_CategorieCespiti QX_CategorieCespiti
  @numrec:n Codice:t tra_Descrizione:t val_TipoCespite:n code_SottocontoCespite:t PercDeducibilita:f PercDiminuzione:f
  PercAmmOrdinario:f PercAmmAnticipato:f PercAmmAccelerato:f code_SottAmmOrdinario:t code_SottAmmAnticipato:t
  code_SottAmmAccelerato:t code_SottFondoAmmAccelerato:t code_SottFondoAmmOrdinario:t code_SottFondoAmmAnticipato:t
  code_Azienda:t @notes:t
QX_Cespiti QX_Cespiti
  @numrec:n NumeroInterno:t Codice:? NumeroProgressivo:t tra_Descrizione:t code_CategoriaCespite:t val_StatoCespite:n
  DataAcquisCespite:d NumeroDocumento:t code_CausaleContabile:t NumeroProtocolloIVA:n ValoreTotaleBene:f
  ValoreDaAmmortizzare:f ValoreAmmortizzato:f ValoreNonAmmortizz:f ValoreAggiornato:f DataElimAlienaz:d
  PercAmmFiscale:f AnnoPartenzaAmm:n PercAmmNormale:f PercAmmAnticipato:f PercAmmAccelerato:f NumeroPrimaNota:n
  Gruppo:t Ubicazione:t Identificativo:t code_Azienda:t @notes:t
QX_Cespiti/@rows QX_RigheCespiti
  NumeroRiga:n DataOperazione:d NumeroDocumento:t val_CausaleMovimento:n PercAmmOrdinario:f PercAmmAnticipato:f
  PercAmmAccelerato:f Importo:f Descrizione:t
QX_MovimentiCentriCosto QX_MovimentiCentriCosto
  @numrec:n NumeroInterno:n DataRegistrazione:d NumeroDocumento:t DataDocumento:d NumeroPrimaNota:n
  code_CausaleContabile:t NumeroProtocolloIVA:n code_ClienteFornitore:t code_Valuta:t DataCambio:d
  CoefficienteCambio:n code_Azienda:t @notes:t
QX_MovimentiCentriCosto/@rows QX_RigheMovCentriCosto
  NumeroRiga:n code_CentroCosto:t code_SchedaContabile:t Importo:? ImportoVC:f Descrizione:t DataInizioCompetenza:d
  DataFineCompetenza:d val_Ripetibile:n val_FuoriBudget:n code_Commessa:t code_Contratto:t Raggruppamento:t Progetto:t
  NumeroAzioni:n
QX_PartiteAperte QX_PartiteAperte
  @numrec:n NumeroInterno:n code_ClienteFornitore:t NumeroDocumento:t DataDocumento:d Anno:t code_CausaleContabile:t
  code_CondizionePagamento:t ProtocolloIVA:n code_Agente:t code_Valuta:t DataCambio:d CoefficienteCambio:n
  RifTracciabilita:t Importo:f ImportoVC:f IVA:f Saldo:f SaldoVC:f code_Azienda:t @notes:t
QX_PartiteAperte/@rows QX_ScadenzePartiteAperte
  NumeroRiga:? AnDoc:? Data:? Importo:? Pagato:? val_StatoPagamento:n
QX_PartiteAperte/@rows/@QX_PagamentiPartiteAperte QX_PagamentiPartiteAperte
  NumeroScadenza:? NumeroDocumento:t DataDocumento:d code_CausaleContabile:t Segno:? Importo:f DataCambio:d
  CoefficienteCambio:n ImportoVC:f Descrizione:t code_Azienda:t
QX_PagamentiPartiteAperte QX_PagamentiPartiteAperte
  @numrec:n code_Scadenza:? NumeroDocumento:t DataDocumento:d code_CausaleContabile:t Segno:? Importo:f DataCambio:d
  CoefficienteCambio:n ImportoVC:f Descrizione:t code_Azienda:t
QX_PrimaNota QX_PrimaNota
  @numrec:n NumeroInterno:n DataRegistrazione:d ProtocolloIVA:n code_RegistroIVA:t AnnoIVA:? code_CausaleContabile:t
  val_TipoPrimaNota:n NumeroDocumento:t DataDocumento:d DataCompetenzaIVA:d code_CondizionePagamento:t
  code_ClienteFornitore:? code_FornitoreEstero:t FlagsStato:? code_CausaleIncasso:t code_Agente:t TotaleImponibile:f
  TotaleImponibileVC:f TotaleIVA:f TotaleIVAVC:f RifTracciabilita:t RifGestDoc:t code_VariazioneAnniPrec:n
  code_Valuta:? DataCambio:d CoefficienteCambio:? val_DocumentoEU:? NumIntIVADifferita:? CodiceCIG:t CodiceCUP:t
  code_Esercizio:? code_Azienda:t @notes:t
QX_PrimaNota/@rows QX_RighePrimaNota
  NumeroRiga:? code_SchedaContabile:? code_ClienteFornitore:? Sezione:? Importo:? ImportoVC:? Imponibile:?
  ImponibileVC:? ImportoIVA:? code_AliquotaIVA:? Descrizione:t FlagsStato:? code_CPSchedaContabile:t
  code_CPClienteFornitore:t DataInizioCompetenza:d DataFineCompetenza:d TipoCodice:? val_TipoMovPA:?
  val_TipoIncassoIVA:? val_StatoPagamento:n
QX_PrimaNota/@rows/@QX_PagamentiPartiteAperte QX_PagamentiPartiteAperte
  code_Scadenza:? NumeroDocumento:t DataDocumento:d code_CausaleContabile:t Segno:? Importo:? DataCambio:d
  CoefficienteCambio:n ImportoVC:? Descrizione:t code_Azienda:t
QX_PrimaNota/@rows/@QX_RigheIVADifferita QX_RigheIVADifferita
  code_IVADifferita:n ImportoIVA:f code_Azienda:t
QX_PrimaNota/@rows/@QX_RigheMovCentriCosto QX_RigheMovCentriCosto
  NumeroRiga:n code_CentroCosto:t code_SchedaContabile:t Importo:? ImportoVC:f Descrizione:t DataInizioCompetenza:d
  DataFineCompetenza:d val_Ripetibile:n val_FuoriBudget:n code_Commessa:t code_Contratto:t Raggruppamento:t Progetto:t
  NumeroAzioni:n code_Azienda:t
QX_LiquidazioniIVA QX_LiquidazioniIVA
  @numrec:n NumeroInterno:n tra_Descrizione:t DaData:d AData:d AnnoIVA:n NumeroProgressivo:n IVAEsigibile:?
  IVADetratta:f IVADebito:f IVACredito:f CreditoUtilizzatoComTrib:f DebitoPeriodoPrecedente:f
  CreditoPeriodoPrecedente:f CreditoPortatoInDetrazione:f TotaleIVADovuta:f TotaleIVACredito:f InteressiIndetraibili:f
  AccontoVersato:f ImportoDaVersare:f CreditoDisponCompensazioni:f CreditoUtilCompensazioni:f CreditoUtilDetrazioni:f
  IVADebDifferita:f IVADebEsigibile:f IVACredDifferita:f IVACredEsigibile:f ProgrIVAVentilata:f IVADiffPerCassa:f
  IVAEsigPerCassa:f IVACreditoDiffPerCassa:f IVACredEsigPerCassa:f FlagsStato:n DataStampaDefinitiva:d
  IVAScissionePagamenti:f code_Azienda:t @notes:t
QX_LiquidazioniIVA/@rows QX_RigheLiquidazioniIVA
  NumeroRiga:? code_RegistroIVA:t code_AliquotaIVA:t Imponibile:f ImportoIVA:f ImportoIVAIndetr:f IVADifferita:f
  IVADifferitaCassa:f ImponIntraCEE:f ImponAutoCEE:f ImponibileFC:f ImponInversione:f ImponAutoInversione:f
  ImponibileSP:f ImportoIVASP:f
QX_LiquidazioniIVA/@QX_ImpCorrispVentilati QX_ImpCorrispVentilati
  NumeroRiga:? code_AliquotaIVA:t Imponibile:f
QX_IVADifferita QX_IVADifferita
  @numrec:n NumeroInterno:n Anno:t NumeroDocumento:t DataDocumento:d DataIVA:d code_ClienteFornitore:t
  code_CausaleContabile:t code_RegistroIVA:t Imponibile:f ImportoIVA:f SaldoIVA:f NumeroProtocolloIVA:n
  val_TipoEsigibilita:? code_Azienda:t @notes:t
QX_IVADifferita/@rows QX_RigheIVADifferita
  NumeroRiga:? DataEsigibilita:d DataDocumento:d NumeroDocumento:t code_CausaleContabile:t ImportoIVA:f FlagsStato:n
QX_RigheIVADifferita QX_RigheIVADifferita
  @numrec:n key_IVADifferita:? NumeroRiga:n DataEsigibilita:d DataDocumento:d NumeroDocumento:t
  code_CausaleContabile:t ImportoIVA:f code_Azienda:t
QX_ModelliIVA QX_ModelliIVA
  @numrec:n NumeroInterno:n val_TipoModello:n RagioneSociale:t Cognome:t Nome:t CodiceFiscale:t PartitaIVA:t Anno:n
  CodiceAttivita:t val_ContSeparate:n val_DichGruppo:n val_EventoEccezionale:n CodiceFiscale2:t val_TipoCarica:n
  CodFiscDich:t OperazioniAttive:f OANonImponibili:f OAEsenti:f OAIntraCEE:f OACessioneBS:f OperazioniPassive:f
  OPNonImponibili:f OPEsenti:f OPIntraCEE:f OPCessioneBS:f ImpOroArgento:f IVAOroArgento:f ImponibileRottami:f
  IVARottami:f IVAEsigibile:f IVADetratta:f IVADebito:f IVACredito:f val_Firmata:n CodFiscInterm:t NumeroCAF:t
  val_TrasmContr:n val_TrasmSogg:n DataPresentazione:d val_FirmataInt:n val_ConfermaTrasm:n code_Azienda:t @notes:t
QX_CompensiTerzi QX_CompensiTerzi
  @numrec:n NumeroInterno:n DataDocumento:d NumeroDoc:t DataRegistrazione:d DataPagamento:d AnnoRiferimento:n
  AnnoCertificazione:n ProtocolloIVA:n code_CausaleCompensiTerzi:t code_Percipiente:t NumeroRata:n NumeroRate:n
  Compenso:f SpeseNonImponibili:f Imponibile:f NonImponibili:f code_AliquotaCompensiTerzi:t ImportoRitenuta:f
  DaPagare:f Pagato:f val_RitTitImposta:n NumeroBollettino:t DataVersamento:d CodiceTributo:t NumIntVersamento:n
  val_GestINPS:n val_GestINAIL:n ImponibileINPS:f ContributoINPS:? ContributoINPSPerc:f ContributoINPSCI:f
  RitenutaENASARCO:f ImponibileINAIL:f ContributoINAIL:? ContributoINAILPerc:f ContributoINAILCI:f PercImpINAIL:f
  PercImpINPS:f PercContrINAIL:f PercContrINPS:f PercContrINPSCaricoPerc:f PercContrINAILCaricoPerc:f code_Azienda:t
  @notes:t
QX_VersamentiRit QX_VersamentiRit
  @numrec:n NumeroInterno:n val_LuogoVersamento:n val_TipoVersamento:n MeseCorresponsione:n AnnoCorresponsione:n
  NumeroBollettino:t DataVersamento:d code_Azienda:t @notes:t
QX_VersamentiRit/@rows QX_RigheVersamentiRit
  NumeroRiga:? code_CompensoTerzi:n CodiceTributo:t code_Percipiente:t Importo:f Interessi:f
QX_Scontrini QX_Scontrini
  @numrec:n NumeroInterno:n NumeroScontrino:n NumeroOperatore:n DataScontrino:d OraEmissione:t code_Cliente:t
  code_Agente:t code_MisuratoreFiscale:? code_Sede:t val_Movimentato:? code_Azienda:t @notes:t
QX_Scontrini/@rows QX_RigheScontrini
  NumeroRiga:n val_OperazioneScontrino:? code_Articolo:t Quantita:f Importo:f Reparto:n PercentualeIVA:f
  ImportoIVAEsclusa:f Sconto:t code_Lotto:t code_RigaOrdineCliente:?
)";
