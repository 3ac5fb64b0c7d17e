/*
 * Turns the text typed for a field into binary conditions of 128 bytes and packs them by archive
 * into the block that searches read. Conditions::set hands the text to a Translator, which splits
 * it, reads the values in the field's own type and appends the conditions. Only a text understood
 * as a whole replaces the field's entry, after which create_search_desc builds the block anew. The
 * entries keep the texts for display, while any, pass and operator== look at the block alone, so a
 * change of entries must also renew or empty the block.
 */
#include "norvo/cards/conditions.h"

#include "common/panels.h"
#include "kt4/base/check.h"
#include "kt4/base/memory.h"
#include "kt4/base/record.h"
#include "kt4/base/text.h"
#include "kt4/base/typed_amount.h"
#include "norvo/cards/card_stamps.h"
#include "norvo/cards/field_checks.h"
#include "rules/search_conditions.h"

#include <algorithm>

namespace norvo {

using Bytes = std::vector<std::byte>;

// Four words, 50 bytes of value, its length, 50 bytes of second value and two words: 16 + 50 + 4 +
// 50 + 4 + 4 = 128. What add appends must come to this size, since create_search_desc divides by
// it.
static constexpr std::size_t condition_size = 128;
static constexpr std::size_t value_room = 50;

static void append_word(Bytes& bytes, std::uint32_t word)
{
    bytes.resize(bytes.size() + sizeof word);
    store_little<std::uint32_t>(&bytes[bytes.size() - sizeof word], word);
}

// Blanks beside the sign belong to no value.
static std::vector<std::string_view> pieces(std::string_view text, char between)
{
    std::vector<std::string_view> found;
    for (std::size_t from = 0; from < text.size();) {
        const std::size_t end = std::min(text.find(between, from), text.size());
        if (end > from)
            found.push_back(text.substr(from, end - from));
        from = end + 1;
    }
    // A single piece keeps its leading blanks, which a search for contained text may need. Among
    // several, a piece of blanks alone drops out.
    if (found.size() > 1) {
        for (std::string_view& piece : found)
            piece = trim(piece);
        std::erase(found, std::string_view());
    }
    return found;
}

namespace {

// Makes the stored conditions of one field's text.
class Translator {
public:
    Translator(const Field& given, std::uint32_t shown)
        : field(given)
        , as_typed(given)
        , shown(shown)
        , shown_as_typed(shown)
    {
        constexpr int amount = 8;
        // The lire take the first 8 bytes and the euro the next, so for a pair at offset 40 the
        // conditions look at offset 48. as_typed and shown_as_typed keep the card's form, by which
        // append_value reads the amount.
        if (field.type == item_type::raw && field.length == 2 * amount) {  // of a pair the euro count
            field = {field.id, static_cast<std::uint16_t>(field.offset + amount), amount, item_type::fixed};
            this->shown = 0;
        }
    }

    Result translate(std::string_view text)
    {
        const auto alternatives = pieces(text, '|');
        // Signs aren't looked for in alternatives: in <10|20 the < belongs to the first value. The
        // first condition carries the count and the others 0, so A|B|C gives 3, 0, 0.
        if (alternatives.size() > 1) {
            for (std::size_t i = 0; i < alternatives.size(); ++i)
                add(ConditionKind::one_of, alternatives[i], {}, i == 0 ? alternatives.size() : 0);
        } else if (!alternatives.empty()) {
            for (const std::string_view piece : pieces(alternatives[0], '~'))
                add_piece(piece);
        }
        return understood ? 0 : is_user(field.id) ? refusal::no_such_user : refusal::wrong_condition;
    }

    Bytes conditions;

private:
    bool is_text() const { return item_type::is_text(field.type); }

    void add_piece(std::string_view piece)
    {
        using enum ConditionKind;
        static constexpr std::string_view signs = "<[>]=&!";
        static constexpr ConditionKind kinds[]
            = {less, less_or_equal, greater, greater_or_equal, equal, begins, unlike};
        ConditionKind kind = is_text() ? contains : equal;
        // A sign's place in signs picks its kind, so both lists must keep the same order. front()
        // needs a character, and pieces returns no empty piece.
        if (const std::size_t sign = signs.find(piece.front()); sign != signs.npos) {
            kind = kinds[sign];
            piece.remove_prefix(1);
        }
        const std::size_t cut = piece.find('\\');
        if (cut == piece.npos && kind == equal && field.type == item_type::time)
            add(between, piece, end_of_minute(piece), 0);
        else if (cut == piece.npos)
            add(kind, kind == less_or_equal ? end_of_minute(piece) : std::string(piece), {}, 0);
        else if (cut + 1 == piece.size())
            add(greater_or_equal, piece.substr(0, cut), {}, 0);
        else if (cut == 0)
            add(less_or_equal, end_of_minute(piece.substr(1)), {}, 0);
        else
            add(between, piece.substr(0, cut), end_of_minute(piece.substr(cut + 1)), 0);
    }

    // An hour without seconds means its whole minute.
    std::string end_of_minute(std::string_view typed) const
    {
        constexpr std::size_t without_seconds = 4;
        const std::string time = field.type == item_type::time ? plain_time(trim(typed)) : "";
        return time.size() == without_seconds ? time + "59" : std::string(typed);
    }

    // Answers the value's length.
    std::size_t append_value(std::string_view typed)
    {
        // The new bytes are zeros, and a short field takes all 50 too, which keeps conditions
        // equal in size. place must be made after the resize, which may move the bytes.
        conditions.resize(conditions.size() + value_room);
        const auto place
            = std::span(conditions).last(value_room).first(std::min<std::size_t>(field.length, value_room));
        if (is_text()) {
            if (keeps_end_of_number(field.id))
                typed = end_of_number(typed, place.size());
            const std::size_t length = std::min(typed.size(), place.size());
            std::ranges::copy(std::as_bytes(std::span(typed)).first(length), place.begin());
            return length;
        }
        std::string text(trim(typed));
        if (field.type == item_type::fixed)
            text = typed_amount(text, as_typed.type, shown_as_typed);
        if (field.type == item_type::date && !text.empty()) {
            CKFieldAdjust(field_check::date, text);
            const bool is_none = text.find_first_not_of('0') == text.npos;
            understood = understood && (is_none || CKDateSyntax(text).ok());
        }
        if (field.type == item_type::time) {
            text = plain_time(text);
            understood = understood && CKTimeSyntax(text).ok();
        }
        if (is_user(field.id))
            text = number_of_user(text);
        else if (field.type == item_type::integer)
            text = without_points(text);
        // An empty value, as a lone = leaves it, isn't read, and its bytes stay zero.
        if (!text.empty())
            understood = understood && read_number(text, place);
        return place.size();
    }

    bool read_number(const std::string& text, std::span<std::byte> place) const
    {
        // Letters pass only for a raw field with a display word, whose list entries have names; in
        // other fields they refuse the text.
        const bool from_list = field.type == item_type::raw && shown;
        if (!from_list && text.find_first_not_of("0123456789,./:+-") != text.npos)
            return false;
        if (field.type != item_type::fixed)
            return from_edit(text, field.type, shown, place).ok();
        rules::Dec::typed(text).store(place);
        return true;
    }

    void add(ConditionKind kind, std::string_view value, std::string_view other, std::size_t alternatives)
    {
        if (kind != ConditionKind::contains) {
            value = trim(value);
            other = trim(other);
        }
        const std::uint16_t type = field.type == item_type::raw ? item_type::integer : field.type;
        for (const std::uint32_t word : {static_cast<std::uint32_t>(kind), std::uint32_t {type},
                 std::uint32_t {field.offset}, std::uint32_t {field.length}})
            append_word(conditions, word);
        // append_value runs before the body of append_word, so the value comes first and its
        // length behind it.
        append_word(conditions, static_cast<std::uint32_t>(append_value(value)));
        const std::size_t other_length = append_value(other);
        append_word(conditions,
            static_cast<std::uint32_t>(kind == ConditionKind::between ? other_length : alternatives));
        append_word(conditions, field.id);
    }

    Field field;
    const Field as_typed;  // on a card
    std::uint32_t shown;
    const std::uint32_t shown_as_typed;
    // Once false it stays so: one bad value refuses the whole text.
    bool understood = true;
};

}

Conditions::Conditions(std::vector<Code> archives)
    : offered(std::move(archives))
{
}

// Translating comes first, so a refused text leaves entries and block as they were. A field set
// again moves behind the others of its archive, which operator== can see as a change.
Result Conditions::set(Code archive, const Field& field, std::string_view text, std::uint32_t shown)
{
    Translator translator(field, shown);
    if (const Result translated = translator.translate(trim_end(from_utf8(text))); !translated.ok())
        return translated;
    std::erase_if(
        entries, [&](const Entry& entry) { return entry.archive == archive && entry.field == field.id; });
    if (!translator.conditions.empty())
        entries.push_back({archive, field.id, std::string(text), std::move(translator.conditions)});
    create_search_desc();
    return 0;
}

std::string Conditions::text(Code archive, Code field) const
{
    const auto found = std::ranges::find_if(
        entries, [&](const Entry& entry) { return entry.archive == archive && entry.field == field; });
    return found == entries.end() ? std::string() : found->text;
}

void Conditions::clear()
{
    entries.clear();
    block.clear();
}

void Conditions::create_search_desc()
{
    std::vector<std::pair<Code, Bytes>> by_archive;
    // The loop compares only with the last archive, so entries of one archive must stand together.
    // A stable sort keeps them in the order in which they were set.
    std::ranges::stable_sort(entries, {}, &Entry::archive);
    for (const Entry& entry : entries) {
        if (by_archive.empty() || by_archive.back().first != entry.archive)
            by_archive.emplace_back(entry.archive, Bytes());
        std::ranges::copy(entry.conditions, std::back_inserter(by_archive.back().second));
    }
    block.clear();
    if (by_archive.empty())
        return;
    append_word(block, static_cast<std::uint32_t>(by_archive.size()));
    // Offsets count from the start of the block, behind one word for the count and three for each
    // archive. Two archives with 2 and 1 conditions have a header of 28 bytes and begin at 28 and
    // 28 + 2 * 128 = 284.
    std::size_t begin = sizeof(std::uint32_t) * (1 + 3 * by_archive.size());
    for (const auto& [archive, conditions] : by_archive) {
        append_word(block, archive);
        append_word(block, static_cast<std::uint32_t>(conditions.size() / condition_size));
        append_word(block, static_cast<std::uint32_t>(begin));
        begin += conditions.size();
    }
    for (const auto& [archive, conditions] : by_archive)
        block.insert(block.end(), conditions.begin(), conditions.end());
}

bool Conditions::any(Code archive) const
{
    return some_in_other_options(archive, block) > 0;
}

bool Conditions::pass(Code archive, std::span<const std::byte> record) const
{
    return pass_other_options(archive, record, block);
}

}
