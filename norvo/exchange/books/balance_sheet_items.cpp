// The items of the balance sheet. The receiver adds up nothing by itself: behind what lies below a heading
// stands its total, with the codes that it adds.
#include "norvo/exchange/books/tables.h"
#include "records/TBXE.h"
#include "rules/balance_sheet.h"

namespace norvo::books {

// Rebuilds the balance sheet as a flat list of headings, details and computed items in which each
// computed item names the codes it adds or subtracts. dump_TBXE sorts the items into sheet order
// and gives them to ReceiversSheet, whose constructor walks them recursively, each call returning
// the codes that stand for what it took. A second pass resolves formulas through these sums, and
// only then are the rows written.
struct MemberOfItem {
    std::string code;
    bool is_subtracted;
};
inline constexpr std::array<ExportColumn<MemberOfItem>, 3> balance_sheet_item_rows {{
    {"NumeroRiga", count},
    {"code_RaggruppamentoOP", value<&MemberOfItem::code>},
    {"val_Operazione", value<&MemberOfItem::is_subtracted>},
}};

// The values go out as val_TipoScheda, so their order is fixed: 0 for a heading, 1 for a detail, 2
// for a computed item.
struct ExportedItem {
    enum Kind { heading, detail, computed };

    Record<TBXE::Stored> head;
    std::int32_t kind;
    std::int32_t group;
    std::int32_t level;
    std::vector<MemberOfItem> members;
    std::int32_t number = 0;  // in its file
};
inline constexpr std::array<ExportColumn<ExportedItem>, 11> balance_sheet_items {{
    {"@numrec", value<&ExportedItem::number>},
    {"Codice", TBXE::XECD},
    {"tra_Descrizione",
        [](JsonRow& out, const auto& item) {
            std::string text(item.characters(TBXE::XEet));
            text += text.empty() ? "" : " ";
            out.dump_field_string(text.append(item.characters(TBXE::XEDE)));
        }},
    {"val_TipoScheda", value<&ExportedItem::kind>},
    {"val_TipoGruppo",
        [](JsonRow& out, const auto& item) {
            out.dump_field_bin(item->kind == ExportedItem::heading ? 0 : item->group);
        }},
    {"SequenzaStampa",
        [](JsonRow& out, const auto& item) {
            // Leaves gaps of ten and puts a company's own items after shared ones: the third row
            // gets 30 if shared and 50030 if not. This holds while a shared sheet has at most 5000
            // rows.
            constexpr int first_of_own = 50000;
            out.dump_field_bin((item.run.is_shared() ? 0 : first_of_own) + 10 * item->number);
        }},
    {"Livello", value<&ExportedItem::level>},
    {"ElementoXBRL", TBXE::XEx1},
    {"Formattazione", empty},
    {"code_Azienda", company},
    {"@notes", notes_of<&ExportedItem::head>},
}};

namespace {

class ReceiversSheet {
public:
    explicit ReceiversSheet(std::vector<Filed<TBXE::Stored>> items)
        : items(std::move(items))
    {
        // The parameter of the same name has been moved from, so the member must be named through
        // `this`. Each take_item moves `next` on by at least one, which ends the loop.
        while (next < this->items.size())
            take_item();
        take_formulas();
    }

    std::vector<ExportedItem> rows;

private:
    using Item = Record<TBXE::Stored>;
    using Codes = std::vector<std::string>;

    Codes take_item();
    Codes take_below(rules::SheetLevel level);
    Codes take_heading(const Item& item, rules::SheetLevel level);
    void take_formulas();
    void add(const Item& item, ExportedItem::Kind kind, rules::SheetLevel level, const Codes& sum = {});

    const std::vector<Filed<TBXE::Stored>> items;  // by place_in_sheet: those below one follow it
    std::size_t next = 0;
    std::int32_t group = 1;                          // of the last section shown
    std::map<std::string, Codes, std::less<>> sums;  // of each item, the codes that add up to it
};

}

// An unknown level counts as a section, so such an item ends whatever was being taken above it.
static rules::SheetLevel level_of(const Record<TBXE::Stored>& item)
{
    const auto level = static_cast<rules::SheetLevel>(item[TBXE::XEli]);
    return level > rules::SheetLevel::section && level <= rules::SheetLevel::detail
        ? level
        : rules::SheetLevel::section;
}

static std::int32_t group_of(const Record<TBXE::Stored>& section)
{
    constexpr std::int32_t last_of_receiver = 4;
    const std::int32_t group = section[TBXE::XEgr];
    return group > 0 && group <= last_of_receiver ? group : 1;
}

void ReceiversSheet::add(const Item& item, ExportedItem::Kind kind, rules::SheetLevel level, const Codes& sum)
{
    // Takes the group as it stands now, so a section must set it before its row is added.
    ExportedItem row {item, kind, group, static_cast<std::int32_t>(level), {}};
    for (const std::string& code : sum)
        row.members.push_back({code, false});
    rows.push_back(std::move(row));
}

ReceiversSheet::Codes ReceiversSheet::take_item()
{
    const Item& item = items[next++];
    const std::string code(item.characters(TBXE::XECD));
    const rules::SheetLevel level = level_of(item);
    // A section that isn't shown leaves the group as it was, and what lies below it goes out under
    // the previous one.
    if (level == rules::SheetLevel::section && item[TBXE::XEvo])
        group = group_of(item);
    Codes sum {code};
    // Such an item stands for itself in sums above it. The items below still get rows, but their
    // codes are dropped, or they would count twice.
    if (item[TBXE::XECA] && (item[TBXE::XEvo] || level == rules::SheetLevel::detail)) {
        add(item, ExportedItem::computed, level);
        take_below(level);  // the formula names what counts of them
    } else if (level == rules::SheetLevel::detail) {
        add(item, ExportedItem::detail, level);
    } else {
        // A hidden item gets no row and passes on the codes from below, so the nearest shown
        // heading adds them.
        sum = item[TBXE::XEvo] ? take_heading(item, level) : take_below(level);
    }
    // Kept for hidden items too, because formulas may name them.
    return sums[code] = sum;
}

ReceiversSheet::Codes ReceiversSheet::take_below(rules::SheetLevel level)
{
    Codes sum;
    // Stops at the first item of the same or a higher rank, which is left for the caller. Deeper
    // levels are taken within take_item.
    while (next < items.size() && level_of(items[next]) > level)
        std::ranges::move(take_item(), std::back_inserter(sum));
    return sum;
}

static Record<TBXE::Stored> total_of(const Record<TBXE::Stored>& heading)
{
    constexpr std::size_t longest = 52;
    const std::string code = heading[TBXE::XECD];
    Record<TBXE::Stored> total = heading;
    // The notes stay with the heading. The code gets a final T, as in AB to ABT; a code that fills
    // the field loses its last character to make room.
    total.set(any_card::has_notes, false)
        .set(TBXE::XECD, code.substr(0, TBXE::XECD.length - 1) + 'T')
        .set(TBXE::XEet, "")
        .set(TBXE::XEx1, heading[TBXE::XEx2]);
    // The prefix adds seven characters, so at most 59 result. A longer description stays as it is.
    if (heading.characters(TBXE::XEDE).size() <= longest)
        total.set(TBXE::XEDE, "TOTALE " + heading[TBXE::XEDE]);
    return total;
}

ReceiversSheet::Codes ReceiversSheet::take_heading(const Item& item, rules::SheetLevel level)
{
    // An index and not a reference, since rows may move in memory as more are added.
    const std::size_t place = rows.size();
    add(item, ExportedItem::heading, level);
    const Codes sum = take_below(level);
    // The heading itself and exactly one row below it.
    const bool has_one_row = rows.size() == place + 2;
    if (has_one_row && level != rules::SheetLevel::section && !rows.back().head[TBXE::XEvo]) {
        // A detail that isn't shown by itself takes the place of its heading.
        rows.back()
            .head.set(TBXE::XEvo, true)
            .set(TBXE::XEet, item[TBXE::XEet])
            .set(TBXE::XEDE, item[TBXE::XEDE])
            .set(TBXE::XEx1, item[TBXE::XEx1]);
        // The row keeps its own code, and the sum returned names it. Being marked as shown now, it
        // can't replace the next heading up as well.
        rows.erase(rows.end() - 2);
        return sum;
    }
    if (sum.empty())
        return sum;
    const Item total = total_of(item);
    add(total, ExportedItem::computed, level, sum);
    // What lies above adds this total instead of the codes in it.
    return {std::string(total.characters(TBXE::XECD))};
}

// Once all sums are known: a formula may name items that come later.
void ReceiversSheet::take_formulas()
{
    for (ExportedItem& row : rows) {
        // Numbered only here, when no more headings can be erased.
        row.number = static_cast<std::int32_t>(&row - rows.data()) + 1;
        // Totals made by total_of have no formula and already have their members.
        if (!row.head[TBXE::XECA])
            continue;
        // A term that names a heading brings in all its codes with the same sign: A - B, with B
        // made of B1 and B2, subtracts both. Unknown codes are skipped.
        for (const auto& term : rules::terms_of_formula(row.head.characters(TBXE::XEFO)))
            if (const auto named = sums.find(term.code); named != sums.end())
                for (const std::string& code : named->second)
                    row.members.push_back({code, term.sign < 0});
    }
}

void dump_TBXE(Export& run)
{
    run.table({.names = {"QX_RaggruppamentoCEE", balance_sheet_items,
                   {{"@rows", {"QX_RigheRaggruppamentoCEE", balance_sheet_item_rows}}}},
                  .shown = "Raggruppamento CEE",
                  .companies = Companies::shared_once,
                  .files = Files::one_a_turn,
                  .breaks = Breaks::flat},
        [&](Table& table) {
            table.each_turn(TBXE::code, [&] {
                auto items = run.all(TBXE::by_code);
                // The walk relies on this order: items below another must directly follow it.
                std::ranges::sort(
                    items, {}, [](const auto& item) { return rules::place_in_sheet(item[TBXE::XECD]); });
                const ReceiversSheet sheet(std::move(items));
                table.phase(static_cast<int>(sheet.rows.size()));
                for (const ExportedItem& item : sheet.rows) {
                    // When step() says no, the remaining rows of this turn are left unwritten.
                    if (!table.step())
                        return;
                    run.gathered.add_codice_cee_to_list(std::string(item.head.characters(TBXE::XECD)));
                    table.add(balance_sheet_items, item,
                        [&](JsonRow& out) { out.rows(balance_sheet_item_rows, item.members); });
                }
            });
        });
}

}
