/*
 * Converts field values to text and back by the entries of a resource pool, where a field's
 * conversion code gives the entry's place. install_conversions registers CustomToString and
 * CustomFromEdit, which both look the entry up with find_conversion and then act by its kind:
 * codes checked against archives, places in a list, or amounts kept in lire and euro. Without a
 * usable entry they fall back to the plain text or number.
 */
#include "norvo/cards/conversions.h"

#include "common/errors.h"
#include "kt4/base/convert.h"
#include "kt4/base/integer.h"
#include "kt4/base/memory.h"
#include "norvo/cards/codes.h"
#include "norvo/cards/common_lists.h"
#include "norvo/cards/shown_currency.h"
#include "norvo/session/field_text.h"
#include "norvo/session/session.h"
#include "rules/money.h"
#include "rules/record.h"

#include <algorithm>
#include <optional>

namespace norvo {

namespace {

// An entry of the pool: its kind, what it answers for an unknown text, then archives, a list or two display
// words.
struct Conversion {
    enum Kind : std::uint16_t { from_archives = 1, from_list = 2, two_currencies = 3 };

    std::uint16_t kind = 0;
    std::int16_t unknown = 0;
    // The list and the two display halves are read from the same four bytes, so kind must be asked
    // before any of them is used.
    Code list = 0;
    std::uint16_t in_lire = 0;  // upper halves of display words
    std::uint16_t in_euro = 0;
    std::vector<CodeSource> sources;
};

constexpr std::size_t entry_length = 8;
constexpr std::size_t amount_length = 8;  // of a pair: the lire, then the euro
constexpr std::uint16_t lira_unit_price = 0x0080;

constexpr int decodes = 4;  // of the flags: a code is shown as its card's description

// Their count, then archive, key and description of each.
std::vector<CodeSource> read_sources(std::span<const std::byte> bytes)
{
    constexpr std::size_t triple = 12;
    const std::size_t count = load_little<std::uint16_t>(bytes.data());
    std::vector<CodeSource> sources;
    // Stops at the count or where fewer than 12 bytes are left, so a count too large for the pool
    // yields only the whole triples there are.
    for (bytes = bytes.subspan(2); sources.size() < count && bytes.size() >= triple;
         bytes = bytes.subspan(triple))
        sources.push_back({load_little<Code>(&bytes[0]), load_little<std::int32_t>(&bytes[4]),
            load_little<Code>(&bytes[8])});
    return sources;
}

Result load_pool(std::span<const std::byte>& pool)
{
    static constexpr std::int32_t pool_id = 0;
    return SRLoadResource(veltosrb, id("pool"), pool_id, pool);
}

std::optional<Conversion> find_conversion(int code)
{
    // The lowest bit is no part of the place, so codes 36 and 37 mean the same entry. Place 0
    // means no conversion, and an entry must have its 8 bytes within the pool.
    const auto place = static_cast<std::size_t>(code & 0xFFFE);
    std::span<const std::byte> pool;
    if (place == 0 || !load_pool(pool).ok() || place + entry_length > pool.size())
        return {};
    const std::byte* entry = pool.data() + place;
    Conversion found;
    found.kind = load_little<std::uint16_t>(entry);
    found.unknown = load_little<std::int16_t>(entry + 2);
    found.list = load_little<Code>(entry + 4);
    found.in_lire = load_little<std::uint16_t>(entry + 4);
    found.in_euro = load_little<std::uint16_t>(entry + 6);
    // The sources begin with their count at byte 4 of the entry, where the other kinds keep the
    // list or the display halves.
    if (found.kind == Conversion::from_archives)
        found.sources = read_sources(pool.subspan(place + 4));
    return found;
}

// Files don't say in which currency they are, and may be written and read while a card shows the other one.
rules::Currency currency_of(int code)
{
    return code & value_in_file ? rules::settings().this_year.currency : shown_currency();
}

Kt2DisplayItem amount_display(const Conversion& conversion, rules::Currency currency, int flags, int width)
{
    // The entry gives the upper 16 bits, the flags the next 8 and the width the last 8: flags 4
    // and width 10 make a lower half of 0x040A. Either one above 255 would run into the bits
    // before it.
    const bool in_euro = currency == rules::Currency::euro;
    return static_cast<Kt2DisplayItem>(in_euro ? conversion.in_euro : conversion.in_lire) << 16
        | static_cast<Kt2DisplayItem>(flags) << 8 | static_cast<Kt2DisplayItem>(width);
}

template <class Byte> std::span<Byte> half_in(rules::Currency currency, std::span<Byte> pair)
{
    return currency == rules::Currency::euro ? pair.last(amount_length) : pair.first(amount_length);
}

// A number of 0 names no card, as a blank text does.
Result decode(const Conversion& conversion, int type, std::span<const std::byte> code, std::string& name)
{
    if (type != item_type::characters && stored::is_blank(code, item_type::raw))
        return 0;
    const Result known = dbdecode(conversion.sources, code, name);
    // The entry decides what an unknown code means: its own number replaces not_in_table, and with
    // 0 there the code is accepted. Other results pass through unchanged.
    return known == refusal::not_in_table ? Result(conversion.unknown) : known;
}

std::string CustomToString(std::span<const std::byte> value, int type, int width, int code, int flags)
{
    const auto conversion = find_conversion(code);
    if (conversion && conversion->kind == Conversion::from_list)
        return from_utf8(
            list_entry(conversion->list, BinToLong(static_cast<int>(value.size()), value.data())));
    // A value that isn't a whole pair of 16 bytes can't be halved and is treated as a plain one
    // further down.
    if (conversion && conversion->kind == Conversion::two_currencies && value.size() == 2 * amount_length) {
        const rules::Currency currency = currency_of(code);
        return to_display(
            half_in(currency, value), item_type::fixed, amount_display(*conversion, currency, flags, width));
    }
    if (conversion && conversion->kind == Conversion::from_archives && flags & decodes) {
        std::string name;
        ignore(decode(*conversion, type, value, name), "an unknown code has no name");
        return from_utf8(name);
    }
    if (type == item_type::characters)
        return std::string(stored_text(value));
    // A number of 0 is shown as an empty text, and so is a value of more than 4 bytes that isn't
    // text.
    const bool is_number = value.size() <= 4 && TstBin(static_cast<int>(value.size()), value.data()) != 0;
    return is_number ? integer_text(static_cast<int>(value.size()), value.data()) : std::string();
}

// The entry that is called so, or else the first that begins so.
Result searchlist(const Conversion& conversion, std::string_view typed, std::span<std::byte> value)
{
    // A blank text is stored as place 0, which stands for no entry. Otherwise the first entry
    // counts as 1, as in list_entry, so that CustomToString shows the same entry again.
    std::int32_t place = 0;
    if (!trim(typed).empty()) {
        const auto texts = common_list(conversion.list);
        const std::string wanted = folded(trim(typed));
        auto found = std::ranges::find_if(
            texts, [&](const std::string& text) { return folded(from_utf8(text)) == wanted; });
        if (found == texts.end())
            found = std::ranges::find_if(
                texts, [&](const std::string& text) { return folded(from_utf8(text)).starts_with(wanted); });
        if (found == texts.end())
            return conversion.unknown;
        place = static_cast<std::int32_t>(found - texts.begin()) + 1;
    }
    LongToBin(static_cast<int>(value.size()), place, value.data());
    return 0;
}

// Only one half is typed; the other one follows.
Result read_amount(const Conversion& conversion, rules::Currency currency, std::string_view typed, int flags,
    std::span<std::byte> value)
{
    // Only the half in the current currency is read here. On a refusal the function ends before
    // the other half is written.
    const Result read = from_edit(
        typed, item_type::fixed, amount_display(conversion, currency, flags, 0), half_in(currency, value));
    if (!read.ok())
        return read;
    // The mark for unit prices is looked for in the lire display only and holds for both
    // currencies. It chooses the decimals of the half that is computed, so an amount typed in euro
    // takes those of the lira.
    const bool is_price = conversion.in_lire & lira_unit_price;
    const auto figure = is_price ? rules::Figure::unit_price : rules::Figure::amount;
    const auto decimals = [=](rules::Currency of) { return rules::settings().decimals(of, figure); };
    const auto lire = value.first(amount_length);
    const auto euro = value.last(amount_length);
    if (currency == rules::Currency::euro)
        rules::to_lire(euro, decimals(rules::Currency::lire)).store(lire);
    else
        rules::to_euro(lire, decimals(rules::Currency::euro)).store(euro);
    return 0;
}

Result CustomFromEdit(std::string_view typed, int type, int code, int flags, std::span<std::byte> value)
{
    const auto conversion = find_conversion(code);
    if (conversion && conversion->kind == Conversion::from_list)
        return searchlist(*conversion, typed, value);
    if (conversion && conversion->kind == Conversion::two_currencies && value.size() == 2 * amount_length)
        return read_amount(*conversion, currency_of(code), typed, flags, value);
    // The code is built beside the value and copied only after the check, so a refused text leaves
    // the field as it was.
    std::vector<std::byte> code_typed(value.size());
    if (type == item_type::characters)
        store_text(code_typed, typed);
    else
        BufToBin(static_cast<int>(value.size()), typed, code_typed.data());
    std::string name;
    // The card is looked up whether or not the decodes flag is set; the name is thrown away, as
    // only the result counts.
    if (conversion && conversion->kind == Conversion::from_archives)
        if (const Result known = decode(*conversion, type, code_typed, name); !known.ok())
            return known;
    std::ranges::copy(code_typed, value.begin());
    return 0;
}

}

// Only entries of the kind from_archives have sources; for other kinds, or without an entry, the
// answer is empty.
std::vector<CodeSource> archives_of_conversion(int code)
{
    const auto conversion = find_conversion(code);
    return conversion ? conversion->sources : std::vector<CodeSource>();
}

void install_conversions()
{
    std::span<const std::byte> pool;
    // An error is reported, but the conversions are installed all the same. find_conversion loads
    // the pool anew for each lookup and finds no entry while that fails.
    if (const Result loaded = load_pool(pool); !loaded.ok())
        Kt2Err(loaded, id("pool"), "CommonPool non inizializzato", 0);
    install_custom_conversions({CustomToString, CustomFromEdit});
}

}
