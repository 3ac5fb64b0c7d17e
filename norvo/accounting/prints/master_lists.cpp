/*
 * Lists the cards of nine archives, from the chart of accounts to the payees, through one common
 * path. A function for each kind of record turns it into a Listed, so that choosing, sorting and
 * printing need not know the archive. list_skede_cont looks up the title and bands in list_kinds,
 * has selected_cards gather all the cards, and only then prints them, as a list or as address
 * labels. The panel's rules switch options on and off with the same has_groups test that the
 * selection uses.
 */
#include "norvo/accounting/prints/master_lists.h"

#include "database/records.h"
#include "layouts/ARCO.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/prints/party_address.h"
#include "norvo/cards/common_lists.h"
#include "norvo/prints/readable_records.h"
#include "norvo/prints/selection.h"
#include "norvo/session/records.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/nations.h"
#include "records/DBAG.h"
#include "records/DBBA.h"
#include "records/DBBZ.h"
#include "records/DBCF.h"
#include "records/DBPE.h"
#include "records/DBSK.h"

namespace norvo {

namespace page = layouts::ARCO;
using Archive = ::ARCO::Archive;
using ListReport = Report<page::Stored>;

namespace {

// A card as its list shows it. What `figure` and `other` are, each list's headings say.
struct Listed {
    // What an archive does not have stays empty. The texts are copies, because the cards are kept
    // and sorted after the reading of the records is over.
    std::string code;
    std::string name;
    // Compared with the group asked for; for an agent it is the commission category.
    std::string group;
    std::string street;
    std::string town;
    std::string kind;
    std::string phone;
    // For example the layout line of an account, the VAT number of a customer or the commission of
    // an agent.
    std::string figure;
    std::string other;
    std::string details;
    AddressLines address;
    // Stays 0 for cards of the other archives, which therefore pass the limit on levels and are
    // not printed as headings.
    int level = 0;  // in the chart of accounts
};

struct ListKind {
    Archive archive;
    Code cards;
    std::string_view title;
    ListReport::Name header;
    ListReport::Name row;
};

// kind_of uses what it finds without a test, so each archive that the options can hold needs a
// line here. Four of the lists read the same cards, DBCF, and differ in title, bands and
// selection.
constexpr ListKind list_kinds[] = {
    {Archive::chart, DBSK::code, "Piano dei conti", page::HDSK, page::ROSK},
    {Archive::customers, DBCF::code, "Clienti", page::HDCF, page::ROCF},
    {Archive::suppliers, DBCF::code, "Fornitori", page::HDCF, page::ROCF},
    {Archive::banks, DBBA::code, "Banche", page::HDBA, page::ROBA},
    {Archive::agents, DBAG::code, "Agenti", page::HDAG, page::ROAG},
    {Archive::contacts, DBCF::code, "Rubrica di clienti e fornitori", page::HDRU, page::RORU},
    {Archive::addresses, DBCF::code, "Indirizzi di clienti e fornitori", page::HDCF, page::ROET},
    {Archive::company_banks, DBBZ::code, "Banche dell'azienda", page::HDBZ, page::ROBZ},
    {Archive::payees, DBPE::code, "Percipienti", page::HDPE, page::ROPE},
};

const ListKind& kind_of(Archive archive)
{
    return *std::ranges::find(list_kinds, archive, &ListKind::archive);
}

}

// ---- What each archive shows

static std::string details_of(std::initializer_list<std::pair<std::string, std::string>> facts)
{
    // A fact without a value is left out along with its title. If none has a value the result is
    // empty, and print_list then prints no second line.
    Selection words;
    for (const auto& [title, value] : facts)
        words.add(title + ' ' + value, !value.empty());
    return std::string(words);
}

static Listed listed_account(RecordView<DBSK::Stored> account)
{
    using namespace DBSK;
    const std::string own = account[code_of_account];
    // The level is the number of dots plus one: 10.02.003 is on level 3.
    const int depth = 1 + static_cast<int>(std::ranges::count(own, '.'));
    // An account without a grouping of its own is selected by that of the account getconto gives
    // for level 2. The details show only its own, so a card can be in a group that its details do
    // not mention.
    return {.code = own,
        .name = account[description],
        .group
        = account.blank(grouping) ? find_record(by_code(getconto(own, 2)))[grouping] : account[grouping],
        .kind = depth == 1 ? list_entry(id("lskt"), account[kind]) : "",
        .figure = account[layout_line],
        .details = details_of({{"Raggruppamento", account[grouping]},
            {"Voce alternativa", account[other_layout_line]}, {"Ripartizione", account[distribution]}}),
        .level = depth};
}

static Listed listed_party(RecordView<DBCF::Stored> party)
{
    using namespace DBCF;
    return {.code = party[CFCD],
        .name = party[CFDE],
        .group = party[CFgr],
        .street = party[CFin],
        .town = place_in_words(party[CFcp], party[CFlo], party[CFpr]),
        .figure = whole_vat_number(party[CFPI], country_letters(CFPI.id, party.bytes())),
        .details = details_of({{"C.F.", party[CFcf]}, {"Tel.", party[CFte]}, {"Pagamento", party[payment]},
            {"Banca", party[CFCB]}, {"Agente", party[CFAG]}, {"Zona", party[CFZN]},
            {"Gruppo", party[CFgr]}})};
}

static Listed listed_contact(RecordView<DBCF::Stored> party)
{
    using namespace DBCF;
    // Serves both contacts and addresses. The details of listed_party are replaced as a whole, so
    // tax code, payment and agent do not appear here.
    Listed listed = listed_party(party);
    listed.phone = party[CFte];
    listed.other = party[CFEM];
    listed.address = address_of(party);
    listed.details = details_of(
        {{"Fax", party[CFfx]}, {"Referente", party[CFrn]}, {"Tel.", party[CFrt]}, {"E-mail", party[CFrm]}});
    return listed;
}

static Listed listed_bank(RecordView<DBBA::Stored> bank)
{
    using namespace DBBA;
    return {.code = bank[BACD],
        .name = bank[BADE],
        .group = bank[BAgr],
        .street = bank[BAin],
        .town = place_in_words(bank[BAcp], bank[BAlo], bank[BApr]),
        .figure = bank[BAAB] + ' ' + bank[BACA],
        .details = details_of({{"SWIFT", bank[BAsw]}, {"Gruppo", bank[BAgr]}, {"Note:", bank[BAno]}})};
}

static Listed listed_agent(RecordView<DBAG::Stored> agent)
{
    using namespace DBAG;
    return {.code = agent[AGCD],
        .name = agent[AGDE],
        .group = agent[commission_category],
        .street = agent[AGIN],
        .town = place_in_words(agent[AGCA], agent[AGLO], agent[AGPR]),
        .figure = agent[commission].at(2).text(),
        .details = details_of(
            {{"P. IVA", agent[AGPI]}, {"C.F.", agent[AGCF]}, {"Categoria", agent[commission_category]},
                {"Superiore", agent[superior]}, {"Fornitore", agent[supplier]}})};
}

static Listed listed_company_bank(RecordView<DBBZ::Stored> bank)
{
    using namespace DBBZ;
    // The card holds only the code of its bank; the bank's name is looked up in DBBA. No group is
    // filled, which has_groups must take into account.
    return {.code = bank[BZCD],
        .name = bank[BZde],
        .figure = bank[BZCC],
        .other = find_record(DBBA::by_code(bank[BZBA]))[DBBA::BADE],
        .details = details_of({{"SIA", bank[BZsi]}, {"Conto", bank[BZs1]}, {"Tel.", bank[BZte]}})};
}

static Listed listed_payee(RecordView<DBPE::Stored> payee)
{
    using namespace DBPE;
    // Trimming removes the blank that is left over when either part of the name is missing.
    return {.code = payee[PECD],
        .name = std::string(trim(payee[PECO] + ' ' + payee[PENO])),
        .street = payee[PEIN],
        .town = place_in_words(payee[PECP], payee[PELO], payee[PEPR]),
        .figure = payee[PECF],
        .details
        = details_of({{"P. IVA", whole_vat_number(payee[PEPI], country_letters(PEPI.id, payee.bytes()))},
            {"Tel.", payee[PETE]}, {"Causale", payee[PECR]}, {"Fornitore", payee[PECX]}})};
}

// ---- The selection

static bool has_groups(Archive archive)
{
    // The cards of these two archives carry no group; comparing it would drop them all as soon as
    // a group is asked for.
    return archive != Archive::company_banks && archive != Archive::payees;
}

static bool is_wanted(const Listed& card, const ARCO::Options& wanted)
{
    // With level 2 wanted, 10.02 passes and 10.02.003 does not.
    return wanted.codes.holds(card.code) && card.level <= static_cast<int>(wanted.level)
        && (!wanted.one_group || !has_groups(wanted.archive) || card.group == wanted.group);
}

// Customers and suppliers share an archive: the codes of each begin with a letter of their own.
template <class Of, class Key>
static std::vector<Listed> select(ReadableRecords& records, const ARCO::Options& wanted, const Key& by_code,
    Listed (*listed)(RecordView<Of>), std::string_view beginning = {})
{
    // The range is narrowed to the letter where the user set no limit: customers without limits
    // are read from the first code in C to the last. For archives without a letter the beginning
    // is empty, so the start stays as given and an open end runs to the end of the archive.
    KeyRange<Of> range = key_range(by_code, wanted.codes);
    if (wanted.codes.from < beginning)
        range.first = by_code.beginning(beginning);
    if (wanted.codes.to.empty())
        range.last = by_code.beginning(beginning);
    std::vector<Listed> cards;
    records.each(range, [&](std::span<const std::byte> bytes) {
        const RecordView<Of> record(bytes);
        if (wanted.archive == Archive::addresses && record[any_card::deleted])  // nobody writes to him
            return;
        Listed card = listed(record);
        // The letter is tested again because limits typed by the user can reach past it: customers
        // from C1 to F9 would otherwise bring in suppliers. Conditions are tested on the record
        // itself, as the Listed no longer has all its fields.
        if (card.code.starts_with(beginning) && is_wanted(card, wanted) && wanted.conditions.pass(record))
            cards.push_back(std::move(card));
    });
    // The records arrive in order of code, and the stable sort keeps that order among equal names.
    // Names are compared in their folded form, not as they are printed.
    if (wanted.order == ::ARCO::Order::name)
        std::ranges::stable_sort(cards, {}, [](const Listed& card) { return folded(from_utf8(card.name)); });
    return cards;
}

static std::vector<Listed> selected_cards(ReadableRecords& records, const ARCO::Options& wanted)
{
    // Each case pairs a key with the function that reads its records. Contacts and addresses pass
    // no letter and so take customers and suppliers together.
    switch (wanted.archive) {
    case Archive::chart:
        return select(records, wanted, DBSK::by_code, listed_account);
    case Archive::customers:
        return select(records, wanted, DBCF::by_code, listed_party, "C");
    case Archive::suppliers:
        return select(records, wanted, DBCF::by_code, listed_party, "F");
    case Archive::banks:
        return select(records, wanted, DBBA::by_code, listed_bank);
    case Archive::agents:
        return select(records, wanted, DBAG::by_code, listed_agent);
    case Archive::contacts:
    case Archive::addresses:
        return select(records, wanted, DBCF::by_code, listed_contact);
    case Archive::company_banks:
        return select(records, wanted, DBBZ::by_code, listed_company_bank);
    case Archive::payees:
        return select(records, wanted, DBPE::by_code, listed_payee);
    }
    return {};
}

// ---- The pages

static void print_card(ListReport& report, ListReport::Name row, const Listed& listed)
{
    using namespace page;
    // One filling serves the bands of every list, which is why the name goes into both name and
    // person.
    auto line = report.band(row);
    line.set(card, listed.code).set(name, listed.name).set(street, listed.street).set(town, listed.town);
    line.set(person, listed.name).set(kind, listed.kind).set(phone, listed.phone);
    fill_lines(line, address, listed.address);
    report.print(line.set(figure, listed.figure).set(other, listed.other));
}

static void print_list(
    ListReport& report, ListReport::Name row, std::vector<Listed>& cards, const ARCO::Options& wanted)
{
    // Only in order of code do the upper levels stand above their own accounts; by name they would
    // be scattered, so they print as plain rows.
    const bool in_levels = wanted.order == ::ARCO::Order::code;
    const ListReport::Name more_row = wanted.archive == Archive::chart ? page::ALSK : page::ALTR;
    for (const Listed& card : report.walk(cards)) {
        const bool has_details = wanted.details && !card.details.empty();
        // With level 3 wanted, 10 prints as RMSK and 10.02 as RCSK, both as headings, while
        // 10.02.003 takes the ordinary row.
        const bool is_heading = in_levels && card.level > 0 && card.level < static_cast<int>(wanted.level);
        const ListReport::Name band = !is_heading ? row : card.level == 1 ? page::RMSK : page::RCSK;
        // Must come before the card is printed. A heading asks for it even without details, so
        // that it does not end a page alone.
        if (has_details || is_heading)
            report.keep_together(band, more_row);
        print_card(report, band, card);
        if (has_details)
            report.print(report.band(more_row).set(page::more, card.details));
    }
}

static void print_addresses(ListReport& report, std::vector<Listed>& cards, int copies)
{
    constexpr int side_by_side = 3;
    // Overrides the header that list_skede_cont has already chosen from the table, so it has to
    // come after that choice.
    report.no_header();
    report.set_columns(side_by_side);
    for (const Listed& card : report.walk(cards))
        for (int copy = 0; copy < std::max(copies, 1); ++copy)
            print_card(report, page::ROET, card);
}

void list_skede_cont(const ARCO::Options& wanted, Code panel)
{
    const ListKind& kind = kind_of(wanted.archive);
    ListReport report(page::layout, {.action = panel});
    if (!report)
        return;
    report.set_title(kind.title);
    report.set_selection(Selection()
                             .add("Codice", wanted.codes)
                             .add("Gruppo " + wanted.group, wanted.one_group && has_groups(wanted.archive))
                             .add(wanted.conditions));
    report.use_header(kind.header);
    ReadableRecords records(report);
    // All cards are gathered before the first is printed: sorting by name needs them together, and
    // the next phase is given their number.
    std::vector<Listed> cards = selected_cards(records, wanted);
    report.phase(static_cast<std::int32_t>(cards.size()));
    if (wanted.archive == Archive::addresses)
        print_addresses(report, cards, wanted.copies);
    else
        print_list(report, kind.row, cards, wanted);
    records.finish();
}

// ---- The panel

void MasterListsPanel::rules()
{
    // Codes, group and conditions chosen for one archive mean nothing in another, so a change puts
    // everything but the archive back to its defaults. This comes first, so that the lines below
    // work on the new options.
    if (changed(options.archive))
        options = {.archive = options.archive};
    ask_conditions_of({kind_of(options.archive).cards});
    const bool addresses = options.archive == Archive::addresses;
    enable(options.one_group, has_groups(options.archive));
    // The group can be entered only after one group is asked for; is_wanted ignores it otherwise.
    enable(options.group, has_groups(options.archive) && options.one_group);
    // Level and copies take turns: labels have no levels, and only labels are printed in several
    // copies.
    show(options.level, !addresses);
    show(options.copies, addresses);
    enable(options.level, options.archive == Archive::chart);
    // print_addresses prints no second line, so details would have no effect there.
    enable(options.details, !addresses);
}

}
