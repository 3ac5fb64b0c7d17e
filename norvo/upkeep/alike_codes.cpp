#include "norvo/upkeep/alike_codes.h"

#include "kt4/base/text.h"
#include "norvo/cards/card_import.h"
#include "records/DBLP.h"

#include <algorithm>

namespace norvo {

bool is_rewritten(const Field& field, ConstBytes line, ConstBytes left)
{
    return (field.type == item_type::text || field.type == item_type::characters)
        && is_rewritten(stored::characters(field.in(line)), stored::characters(field.in(left)));
}

AlikeCodes::AlikeCodes(const KeptLines& kept, const KnownList& left, const ListFile& list)
    : kept(kept)
    , left(left)
    , list(list)
    , told(kept.told_by(list))
{
}

bool AlikeCodes::is_as_it_left(ConstBytes line, std::span<const Field> given, std::string_view as_kept) const
{
    const std::vector<std::byte> as_left = kept.record_of(as_kept);
    return std::ranges::all_of(given, [&](const Field& field) {
        return !kept.can_change(field) || holds_the_same(field, field.in(line), field.in(ConstBytes(as_left)))
            || is_rewritten(field, line, as_left);
    });
}

void AlikeCodes::learn()
{
    if (kept.code.type != item_type::text)
        return;
    KeptLines::Line line;
    for (const auto& [key, known] : left.lines) {
        kept.read(left, key, line);
        const std::string code = stored::text(kept.code.in(ConstBytes(line.record)));
        if (const std::string written = as_rewritten(code); !written.empty())
            alike[written].push_back({code, known.text, line.was_typed});
    }
    std::erase_if(alike, [](const auto& one) {
        return std::ranges::all_of(one.second, [&](const Coded& coded) { return coded.code == one.first; });
    });
    if (alike.empty())
        return;
    std::map<std::string, std::set<std::string>> others;  // by how a spreadsheet writes them
    list.each_record([&](ConstBytes line) {
        const std::string text = to_capitals(stored::text(kept.code.in(line)));
        const auto may_be = alike.find(as_rewritten(text));
        if (may_be == alike.end())
            return;
        bool stands = false;
        for (Coded& one : may_be->second) {
            stands |= one.code == text;
            one.stands |= one.code == text && text != may_be->first;
            one.is_taken |= is_as_it_left(line, told, one.left);
        }
        if (!stands || text == may_be->first)
            others[may_be->first].insert(text);
    });
    for (const auto& [written, codes] : alike)
        for (const Coded& one : codes) {
            const auto& cells = others[written];
            const auto cell = std::ranges::find_if(
                cells, [&](const std::string& text) { return is_rewritten(text, one.code); });
            if (!one.was_typed && (one.stands || cell != cells.end()))
                rewritten.note(kept.code.id, one.stands ? one.code : *cell, one.code);
        }
}

KnownCard AlikeCodes::find(ConstBytes line, std::span<const Field> given) const
{
    const std::string text = to_capitals(stored::text(kept.code.in(line)));
    const auto written = alike.find(as_rewritten(text));
    if (written == alike.end())
        return {};
    const bool has_prices = kept.archive.code == DBLP::code;
    const auto has_its = [&](const Field& field, const Coded& one) {
        return holds_the_same(field, field.in(line), field.in(ConstBytes(kept.record_of(one.left))));
    };
    if (std::ranges::any_of(
            written->second, [&](const Coded& one) { return one.stands && one.code == text; }))
        return {};
    std::vector<const Coded*> may_be;
    for (const Coded& one : written->second) {
        const bool is_other = one.code != text
            && (!is_rewritten(text, one.code) || changed_by(one.code) == ChangedBy::person);
        if (one.stands || is_other || (has_prices && !has_its(DBLP::price_list, one)))
            continue;
        if (is_as_it_left(line, given, one.left))
            return {one.code, "", true};
        if (!one.is_taken)
            may_be.push_back(&one);
    }
    if (may_be.empty() || (may_be.size() == 1 && may_be.front()->code == text))
        return {};
    const Field* const name = has_prices ? nullptr : name_field(kept.archive);
    const auto called_so
        = std::ranges::partition(may_be, [&](const Coded* one) { return !name || has_its(*name, *one); });
    const Coded& first = *may_be.front();
    return {first.code, name ? stored::text(name->in(ConstBytes(kept.record_of(first.left)))) : "",
        called_so.begin() - may_be.begin() == 1};
}

}
