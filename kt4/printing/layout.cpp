/*
 * Reads the numbers in a field's data, finds modules, and fits a layout from elsewhere to the
 * program's own. For that, share_records first gives the other layout's header, body and footer
 * the program's ids, then looks up each of the program's modules there: share_record merges the
 * items of those that both have, and the rest are copied in whole.
 */
#include "kt4/printing/layout.h"

#include "kt4/base/memory.h"

#include <algorithm>

namespace printing {

bool BandField::is_value() const
{
    using namespace field_kind;
    // A kind that isn't named here counts as a value, so a new kind that is none has to join the
    // list.
    return kind != setting && kind != cancellation && kind != computed && kind != frame && kind != line
        && kind != picture && kind != text;
}

std::vector<std::int32_t> BandField::numbers() const
{
    std::vector<std::int32_t> all;
    for (std::size_t at = 0; at + sizeof(std::int32_t) <= data.size(); at += sizeof(std::int32_t))
        all.push_back(load_little<std::int32_t>(&data[at]));
    return all;
}

void BandField::add_number(std::int32_t number)
{
    data.append(reinterpret_cast<const char*>(&number), sizeof number);
}

// Items keep their order, since character streams name them by it.
static void share_record(Module& module, const Module& own)
{
    std::size_t length = own.record.size();
    for (std::size_t i = 0; i < module.items.size(); ++i) {
        Kt2DataItem& item = module.items[i];
        const auto same = std::ranges::find(own.items, item.id, &Kt2DataItem::id);
        if (same != own.items.end() && !(item.type & item_type::group)) {
            item = *same;
            continue;
        }
        // An item that the program lacks, or a group, gets room behind the program's record: with
        // 40 bytes there, one of length 8 and repeat 0 goes to 40 and the next to 48. The sum
        // stops at 65535, the highest offset in sixteen bits.
        item.offset = static_cast<std::uint16_t>(length);
        length
            = std::min<std::size_t>(length + item.length * std::max<std::size_t>(item.repeat, 1), UINT16_MAX);
        if (item.type & item_type::group)
            i += item.type & item_type::code_mask;
    }
    for (const Kt2DataItem& item : own.items)
        if (std::ranges::count(module.items, item.id, &Kt2DataItem::id) == 0)
            module.items.push_back(item);
    module.record.resize(length);
}

// Reports know header, body and footer by the ids of the program's.
static void take_id(Code& role, Code own, PageLayout& layout)
{
    if (own == 0 || role == 0 || pm_find_id(layout, own))
        return;
    if (Module* const module = pm_find_id(layout, role))
        module->id = role = own;
}

void share_records(PageLayout& other, const PageLayout& own)
{
    // Has to come before the loop, which would otherwise miss a header of another id and add the
    // program's as a second one.
    take_id(other.header, own.header, other);
    take_id(other.body, own.body, other);
    take_id(other.footer, own.footer, other);
    for (const Module& model : own.modules) {
        if (Module* module = pm_find_id(other, model.id))
            share_record(*module, model);
        else
            other.modules.push_back(model);
    }
}

}

using namespace printing;

Module* pm_find_id(PageLayout& layout, Code module)
{
    constexpr Code first_id = 0x1000000;
    // Small codes are places: 2 gives modules[1], while 0 or a place past the end gives null. The
    // pointer holds until modules grows.
    if (module < first_id)
        return module >= 1 && module <= layout.modules.size() ? &layout.modules[module - 1] : nullptr;
    const auto found = std::ranges::find(layout.modules, module, &Module::id);
    return found == layout.modules.end() ? nullptr : &*found;
}

void PMSetPreferred(
    PageLayout& layout, Code header, Code footer, Code body, std::int32_t flags, const Rect& rect)
{
    layout.header = header == same_module ? layout.header : header;
    layout.footer = footer == same_module ? layout.footer : footer;
    layout.body = body == same_module ? layout.body : body;
    // `unchanged` is negative, so the call ends here with just the roles set. Other flags replace
    // the old ones whole.
    if (flags < 0)
        return;
    layout.flags = flags;
    if (flags & layout_flag::body_given)
        layout.designed_body = rect;
    else if (flags & (layout_flag::whole_page | layout_flag::body_cleared))
        layout.designed_body = {};
}
