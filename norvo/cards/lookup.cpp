#include "norvo/cards/lookup.h"

#include "common/errors.h"
#include "database/network/servers.h"
#include "database/network/traffic.h"
#include "kt4/base/text.h"
#include "kt4/forms/form_state.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/code_names.h"
#include "norvo/cards/codes.h"
#include "norvo/cards/form_services.h"
#include "norvo/cards/keys.h"
#include "norvo/cards/lookup_window.h"
#include "norvo/cards/name_search.h"
#include "norvo/cards/opening.h"
#include "norvo/cards/search_panel.h"
#include "records/DBMG.h"

#include <algorithm>
#include <ranges>

namespace norvo {

// That know the codes of the field with the caret, as far as their archives are open.
static FieldLists lists_for_field(const FMDesc& form)
{
    const auto& fields = form_definition(form).fields;
    const int active = FMActiveField(form);
    if (active < 1 || fields.empty())
        return {};
    const std::size_t place = static_cast<std::size_t>(active - 1) % fields.size();
    const Code field = form_definition(form).items[place].id;
    const Code own = list_of_field(field);
    if (own && list_logic(own).in_its_place)
        if (FieldLists now = list_logic(own).in_its_place(field); !now.lists.empty())
            return now;
    const auto named = form.looked_up.find(field);
    std::vector<Code> lists = named != form.looked_up.end() && !named->second.empty()
        ? named->second
        : GetExtraDBDataList(field, own ? own : fields[place].lookup);
    std::erase_if(lists, [](Code list) { return !archive_of_list(list); });
    return {lists};
}

static std::vector<Code> archives_of(const std::vector<Code>& lists)
{
    std::vector<Code> archives;
    for (const Code list : lists)
        archives.push_back(archive_of_list(list)->code);
    return archives;
}

// That a lookup would write as this text. Numbered cards are known by their code, and open items by a
// reference that others may have as well: of those, the one on offer is meant.
static std::optional<RecordSpec> card_written(Code list, const std::string& text)
{
    const ListLogic& logic = list_logic(list);
    const archinfo& archive = *archive_of_list(list);
    if (!logic.value)
        return find_record(archive, 1, text);
    std::vector<RecordSpec> cards = logic.offered ? logic.offered() : std::vector<RecordSpec>();
    for (const int key : {1, 2})
        std::ranges::copy(find_records(archive, key, text, KeySearch::exact), std::back_inserter(cards));
    for (const RecordSpec& card : cards)
        database::will_read_record(archive.code, card.id);
    const std::string written = from_utf8(text);
    std::vector<std::byte> record(static_cast<std::size_t>(archive.record_length));
    const auto found = std::ranges::find_if(cards, [&](const RecordSpec& card) {
        return ZRTGetArchFromRecID(archive.code, card.id, record).ok()
            && value_in_field(archive, logic, record) == written;
    });
    return found == cards.end() ? std::nullopt : std::optional(*found);
}

// The first archive that knows the code opens its card.
static void open_card_of(const std::vector<Code>& lists, const std::string& code)
{
    for (const Code list : lists)
        if (const auto card = card_written(list, code))
            return when_idle([&archive = *archive_of_list(list), card = *card] {
                if (!open_form_from_recspec(archive, 1, card))
                    platform::beep();
            });
    platform::beep();
}

bool form_command(FMDesc& form, const platform::Event& event)
{
    const bool with_command = event.modifiers & platform::modifier::command;
    const bool shifted = event.modifiers & platform::modifier::shift;
    const bool looks_up
        = (event.key == platform::Key::f4 && !shifted) || (with_command && event.letter == U'D');
    const bool opens = event.key == platform::Key::f4 && shifted;
    if (!looks_up && !opens)
        return false;
    const std::vector<Code> lists = lists_for_field(form).lists;
    const std::string typed = to_utf8(trim(FMTypedText(form)));
    if (lists.empty() || (opens && typed.empty()))
        platform::beep();
    else if (opens)
        open_card_of(lists, typed);
    else if (const std::int32_t lock = FMLocked(form))
        FMRefuse(form, lock);
    else
        open_lookup(
            {.lists = lists, .form = &form, .typed = typed, .name = to_utf8(trim(form.editor.text()))});
    return true;
}

// ---- Names in place of codes

static bool has_cards(const std::map<Code, CalledSo>& called)
{
    return std::ranges::any_of(called, [](const auto& of_list) { return !of_list.second.cards.empty(); });
}

// As in one archive: what holds the text elsewhere gives way to what begins so, and that to who has it in
// full. Who types the beginning of an account's code is asked, though, also where a customer has that number.
// Not where that customer is awaited: then it is his, whoever else has it.
static std::map<Code, CalledSo> all_called(const FieldLists& field, const std::string& typed)
{
    const auto& [lists, has_likelier, otherwise] = field;
    std::map<Code, CalledSo> all;
    bool is_code = false;
    bool begins = false;
    for (const Code list : lists) {
        if (list == otherwise && has_cards(all))
            break;
        const auto& [cards, key, way] = all[list]
            = find_called(*archive_of_list(list), list_logic(list), typed);
        is_code |= !cards.empty() && way == KeySearch::exact;
        if (has_likelier && is_code && list == lists.front())
            return all;
        begins |= !cards.empty() && way != KeySearch::anywhere;
    }
    for (std::size_t place = 0; place < all.size(); ++place) {
        CalledSo& called = all[lists[place]];
        const bool begins_other = called.way == KeySearch::from_start && called.key != code_key;
        const bool gives_way = called.way == KeySearch::anywhere && !(has_likelier && place == 0);
        if ((begins && gives_way) || (is_code && begins_other))
            called = {};
    }
    return all;
}

// Letters are no number, though the names of a numbered archive are looked up like codes.
static bool is_code(const FMDesc& form, const std::vector<Code>& lists, std::string typed)
{
    Kt2DataItem field;
    if (FMKt2DataItem(form, 0, field) < 0 || typed.size() > field.length)
        return false;
    if (field.type == item_type::integer)
        return std::ranges::all_of(typed, is_digit) && std::ranges::any_of(lists, [&](Code list) {
            return find_record(*archive_of_list(list), 1, typed).has_value();
        });
    typed.resize(field.length, ' ');
    std::string name;
    return dbdecode(archives_of(lists), std::as_bytes(std::span(typed)), name) != refusal::not_in_table;
}

// Of a range both ends may lie between the codes that there are.
static bool begins_codes(const std::vector<Code>& lists, const std::string& typed)
{
    return std::ranges::any_of(lists, [&](Code list) {
        return !find_records(*archive_of_list(list), 1, typed, KeySearch::from_start).empty();
    });
}

// Where people make up the codes, a letter or two may end a range too, whoever's name begins so. Not where
// a card has them as another code.
static bool is_end_of_range(const std::map<Code, CalledSo>& called, const std::string& text)
{
    return text.size() < least_within_names && std::ranges::all_of(called, [](const auto& of_list) {
        const archinfo& archive = *archive_of_list(of_list.first);
        return (archive.code == DBMG::code || archive.is_table()) && of_list.second.way != KeySearch::exact;
    });
}

namespace {

// What a lookup offers for the open card.
struct Suitable {
    Code table;
    Code card;
    CodeCheck check;

    std::int32_t refusal(ConstBytes record) const
    {
        const CardWindow* const asking = open_card_window(*getnamedarchinfo(card));
        const std::string code(trim_end(key_of(*getnamedarchinfo(table), 1, record)));
        return asking ? check(*asking->card.logic, code) : 0;
    }
    bool operator()(ConstBytes record) const { return refusal(record) == 0; }
};

}

// Why the card refuses what is called so; empty when nothing is.
static std::string why_unsuitable(Code list, const std::string& typed)
{
    const Suitable* const suitable = list_logic(list).suits.target<Suitable>();
    if (!suitable)
        return {};
    ListLogic all = list_logic(list);
    all.suits = nullptr;
    const archinfo& archive = *archive_of_list(list);
    const CalledSo called = find_called(archive, all, typed);
    std::vector<std::byte> record(static_cast<std::size_t>(archive.record_length));
    if (called.cards.empty() || !ZRTGetArchFromRecID(archive.code, called.cards[0].id, record).ok())
        return {};
    return form_error_text(suitable->refusal(record));
}

static std::string none_called(const std::vector<Code>& lists, const std::string& typed)
{
    if (const std::string reason = why_unsuitable(lists.front(), typed); !reason.empty())
        return reason;
    const std::string& own = list_logic(lists.front()).none_called;
    const std::string none = own.empty() ? "Nessuna voce" : own;
    const std::string where
        = own.empty() ? " in " + std::string(archive_of_list(lists.front())->definition->name) : "";
    return none + " “" + typed + "”" + where;
}

// With the digits of a VAT number or a barcode, which may as well be a number that nobody has: who takes them
// for that one has to see it.
static bool begins_other_number(const std::map<Code, CalledSo>& called, const std::string& typed)
{
    return std::ranges::all_of(typed, is_digit)
        && std::ranges::any_of(std::views::values(called), [](const CalledSo& of_list) {
               return !of_list.cards.empty() && of_list.way != KeySearch::exact && of_list.key > name_key;
           });
}

FormMeaning meaning_of(FMDesc& form, const FormTyped& typed)
{
    const FieldLists field = lists_for_field(form);
    const std::vector<Code>& lists = field.lists;
    const std::string text = to_utf8(trim(typed.text));
    if (lists.empty() || text.empty())
        return {};
    const bool is_panel = form_definition(form).flags & forms::form_flag::chooses_at_once;
    const bool is_free = list_logic(lists.front()).takes_free_text;
    if (typed.accepted && !is_panel && !is_free)
        return {};
    const database::AnswerWatch answers;
    if (is_code(form, lists, to_capitals(typed.text))
        || (typed.accepted && is_panel && begins_codes(lists, text)))
        return {};
    if (answers.result())
        return {};  // it may well be one: who is offered other cards in its place would take the wrong one
    if (is_free
        && !find_with_other_code(*archive_of_list(lists.front()), list_logic(lists.front()), text)
                .cards.empty())
        return {};  // barcodes and the like, which the rules know
    std::map<Code, CalledSo> called = all_called(field, text);
    if (typed.accepted && is_panel && is_end_of_range(called, text))
        return {};
    std::size_t cards = 0;
    for (const auto& [list, of_list] : called)
        cards += of_list.cards.size();
    if (cards == 0 && answers.result())
        return {.refusal = search_failed(answers.result())};
    if (cards == 0)
        return {.refusal = typed.accepted ? "" : none_called(lists, text)};
    const bool is_unlikely = called.contains(field.otherwise);  // to be seen before it is taken
    if (cards > 1 || is_unlikely || begins_other_number(called, text)) {
        open_lookup({lists, &form, text, true, std::move(called), text,
            typed.key ? std::optional(*typed.key) : std::nullopt});
        return {.asks = true};
    }
    const auto& [list, only] = *std::ranges::find_if(
        called, [](const CalledSo& of_list) { return !of_list.cards.empty(); },
        &std::map<Code, CalledSo>::value_type::second);
    const archinfo& archive = *archive_of_list(list);
    std::vector<std::byte> card(static_cast<std::size_t>(archive.record_length));
    if (!ZRTGetArchFromRecID(archive.code, only.cards[0].id, card).ok())
        return {};
    code_was_chosen();
    return {.code = value_in_field(archive, list_logic(list), card)};
}

void offer_suitable(ListLogic& list, Code table, Code card, CodeCheck refusal)
{
    list.archive = table;
    list.none_offered = "Nessuna voce va bene per questa scheda";
    list.suits = Suitable {table, card, refusal};
}

}
