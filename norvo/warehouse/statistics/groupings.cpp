/*
 * Gives a row of any statistic the key of its group, and gives that key a name for print. A
 * StatInfo joins the two halves: code_in takes a code from the CountedRow or, through RowCards,
 * from the card of its article or party, cut() brings it to the key's width, and describe later
 * turns the finished key into words. The cards are kept in the RowCards that the caller hands in,
 * so it should live as long as the counting does. The table at the end ties each grouping to its
 * functions.
 */
#include "norvo/warehouse/statistics/groupings.h"

#include "database/records.h"
#include "norvo/prints/band.h"
#include "norvo/session/session.h"
#include "records/DBAC.h"
#include "records/DBAG.h"
#include "records/DBCF.h"
#include "records/TBCT.h"
#include "records/TBRG.h"
#include "records/TBTP.h"
#include "records/TBZO.h"
#include "rules/evasion.h"

namespace norvo {

// Writes the code into a field of spaces as wide as the key and reads it back, so that codes of
// one group come out alike. The Statistic passes the ends of its range through here too, so that
// keys are compared with ends of the same width.
std::string StatInfo::cut(const std::string& code) const
{
    std::string key(key_length, ' ');
    const auto bytes = std::as_writable_bytes(std::span(key));
    stored::put_text(bytes, code);
    return stored::text(bytes);
}

// ---- Codes

const RowCards::OfArticle& RowCards::article(const std::string& code)
{
    // Only the first meeting with a code reads the card; what it gave stays for the life of this
    // object. The reference handed out stays good while other articles are added, because an
    // unordered_map doesn't move its elements.
    const auto [known, is_new] = articles.try_emplace(code);
    if (is_new) {
        const auto card = find_record(DBMG::by_code(code));
        known->second = {card[DBMG::category], card[DBMG::typology], card[DBMG::producer], card[DBMG::unit]};
    }
    return known->second;
}

const RowCards::OfParty& RowCards::party(const std::string& code)
{
    const auto [known, is_new] = parties.try_emplace(code);
    if (is_new) {
        const auto card = find_record(DBCF::by_code(code));
        known->second = {card[DBCF::CFZN], card[DBCF::CFgr]};
    }
    return known->second;
}

// The member is a template argument, so that each code carried by the row itself gets a plain
// function fitting StatInfo::code_in.
template <std::string CountedRow::*code> static std::string own(const CountedRow& row, RowCards&)
{
    return row.*code;
}

// A category set in the row wins even when it is an empty string: only an optional without a value
// sends the question to the article's card.
static std::string category_in(const CountedRow& row, RowCards& cards)
{
    return row.category ? *row.category : cards.article(row.article).category;
}

static std::string typology_in(const CountedRow& row, RowCards& cards)
{
    return row.typology ? *row.typology : cards.article(row.article).typology;
}

static std::string producer_in(const CountedRow& row, RowCards& cards)
{
    return cards.article(row.article).producer;
}

static std::string zone_in(const CountedRow& row, RowCards& cards)
{
    return row.zone ? *row.zone : cards.party(row.party).zone;
}

static std::string party_group_in(const CountedRow& row, RowCards& cards)
{
    return cards.party(row.party).group;
}

// ---- Descriptions

template <class Of>
static std::string described(
    const KeyValue<Of>& key, const TypedField<Of, std::string>& name, Code missing, const Kt2Image& band)
{
    // The band is filled before the card is tested, so fill_band is reached for a key without a
    // card too; only the returned name changes, to the message for a missing one.
    const auto card = find_record(key);
    fill_band(band, Of::code, card.bytes());
    return card ? card[name] : MGetString(missing);
}

// Without a card, a key that is itself a description gets a different message from a code that
// isn't found.
static std::string getartdesc(std::string_view key, const Kt2Image& band)
{
    return described(
        DBMG::by_code(key), DBMG::description, rules::is_description(key) ? id("SMS9") : id("SMS0"), band);
}

static std::string getcatdesc(std::string_view key, const Kt2Image& band)
{
    return described(TBCT::by_code(key), TBCT::CTDE, id("SMS8"), band);
}

// A group without a line of its own goes by the name of its first category.
static std::string getgruppo_catdesc(std::string_view key, const Kt2Image& band)
{
    return key.size() < 2 ? getcatdesc(key, band)
                          : described(TBCT::by_code.beginning(key), TBCT::CTDE, id("SMS8"), band);
}

static std::string gettipdesc(std::string_view key, const Kt2Image& band)
{
    return described(TBTP::by_code(key), TBTP::TPDE, id("SMSF"), band);
}

static std::string getproduttoredesc(std::string_view key, const Kt2Image& band)
{
    return described(DBCF::by_code(key), DBCF::CFDE, id("SMPR"), band);
}

static std::string getclidesc(std::string_view key, const Kt2Image& band)
{
    return described(DBCF::by_code(key), DBCF::CFDE, id("SMSA"), band);
}

static std::string getgruppocfdesc(std::string_view key, const Kt2Image& band)
{
    return described(TBRG::by_code(key), TBRG::CGDE, id("SMGC"), band);
}

static std::string getzondesc(std::string_view key, const Kt2Image& band)
{
    return described(TBZO::by_code(key), TBZO::ZODE, id("SMSB"), band);
}

static std::string getagedesc(std::string_view key, const Kt2Image& band)
{
    return described(DBAG::by_code(key), DBAG::name, id("SMSE"), band);
}

static std::string getgruppoacdesc(std::string_view key, const Kt2Image& band)
{
    return described(DBAC::by_code(key), DBAC::ACDE, id("SMGS"), band);
}

namespace grouping {

// Other code knows this grouping by its address, not its name: StatisticPlan::has_costs() and
// stock_of() compare pointers. A copy would print neither costs nor stock on hand.
const StatInfo article {"Articolo", DBMG::MGCD.length, own<&CountedRow::article>, getartdesc};
const StatInfo category {"Categoria", TBCT::CTCD.length, category_in, getcatdesc};
// Reads the same code as the category, but keeps two characters of it: AB1 and AB2 both count
// under AB.
const StatInfo category_group {"Gruppo di categorie", 2, category_in, getgruppo_catdesc};
const StatInfo typology {"Tipologia", TBTP::TPCD.length, typology_in, gettipdesc};
const StatInfo producer {"Produttore", DBCF::CFCD.length, producer_in, getproduttoredesc};
const StatInfo party {"Cliente o fornitore", DBCF::CFCD.length, own<&CountedRow::party>, getclidesc};
const StatInfo customer {"Cliente", DBCF::CFCD.length, own<&CountedRow::party>, getclidesc};
const StatInfo supplier {"Fornitore", DBCF::CFCD.length, own<&CountedRow::party>, getclidesc};
const StatInfo destination {"Destinazione", DBCF::CFCD.length, own<&CountedRow::destination>, getclidesc};
const StatInfo party_group {"Gruppo", TBRG::CGCD.length, party_group_in, getgruppocfdesc};
const StatInfo zone {"Zona", TBZO::ZOCD.length, zone_in, getzondesc};
const StatInfo agent {"Agente", DBAG::agent.length, own<&CountedRow::agent>, getagedesc};
const StatInfo agreement {"Accordo quadro", DBAC::ACCD.length, own<&CountedRow::agreement>, getgruppoacdesc};

}

}
