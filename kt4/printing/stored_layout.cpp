/*
 * Turns page layouts and their modules into bytes and back, with one set of transfer functions for
 * both directions: the image knows whether it reads or writes. A layout is stored in two ways. In
 * a block, as spools use it, the modules follow the head one after the other; as a resource, the
 * head is followed by the numbers of modules that are resources of their own. When reading, counts
 * and lengths are checked against the bytes at hand, and a failed check marks the image as
 * damaged, which the callers turn into bad_argument.
 */
#include "kt4/printing/stored_layout.h"

#include "kt4/files/store.h"

namespace printing {

using forms::Image;

static constexpr std::size_t layout_head = 144;
static constexpr std::size_t module_head = 80;
static constexpr std::size_t field_head = 32;

template <class Bytes>
static void transfer_run(Image& image, std::size_t at, std::size_t length, Bytes& bytes)
{
    if (!image.reads())
        image.grow(std::max(image.size(), at + length));
    // The start is checked first so that the subtraction can't wrap round. The resize waits for
    // both checks, so a wild length claims no memory.
    image.require(at <= image.size() && length <= image.size() - at);
    if (image.damaged())
        return;
    bytes.resize(length);
    image.bytes(at, std::as_writable_bytes(std::span(bytes)));
}

void transfer_bytes(Image& image, std::size_t at, std::size_t length, std::string& bytes)
{
    transfer_run(image, at, length, bytes);
}

void transfer_bytes(Image& image, std::size_t at, std::size_t length, std::vector<std::byte>& bytes)
{
    transfer_run(image, at, length, bytes);
}

// Takes 8 bytes: 1 + 1 + 2 + 1 + 1 + 2. The heads of bands and fields count on just that.
void transfer_font(Image& image, std::size_t at, BandFont& font)
{
    image.value<std::uint8_t>(at, font.slot);
    image.value<std::uint8_t>(at + 1, font.face);
    image.value<std::int16_t>(at + 2, font.size);
    image.value<std::uint8_t>(at + 4, font.tenths);
    image.value<std::uint8_t>(at + 5, font.grey);
    image.value<std::uint16_t>(at + 6, font.rest);
}

static std::size_t transfer_field(Image& image, std::size_t at, BandField& field)
{
    // Padded to an even length: 5 letters take 32 + 5 + 1 = 38 bytes.
    std::size_t length = field_head + field.data.size() + field.data.size() % 2;
    if (!image.reads())
        image.grow(at + length);
    image.value<std::int32_t>(at + 4, field.kind);
    image.value<std::int16_t>(at + 8, length);
    image.value<std::uint16_t>(at + 10, field.flags);
    image.rect(at + 12, field.place);
    image.value<std::uint32_t>(at + 20, field.shown);
    transfer_font(image, at + 24, field.font);
    const std::size_t letters = field.kind == field_kind::text ? field.shown & display::width_mask : 0;
    image.require(length >= field_head + letters);
    // The padding isn't marked in the file, so a text takes its true length from the width in
    // shown: 5 letters out of 38 - 32 = 6 bytes. Other kinds get all 6 back, padding included.
    const std::size_t data = !image.reads() ? field.data.size()
        : field.kind == field_kind::text    ? letters
                                            : length - field_head;
    transfer_bytes(image, at + field_head, data, field.data);
    return at + length;
}

std::size_t transfer_fields(Image& image, std::size_t at, std::size_t count, std::vector<BandField>& fields)
{
    // Each field takes at least its head of 32 bytes, so an image of 320 can't hold more than 10.
    // A larger count is refused before the resize.
    image.require(!image.reads() || count <= image.size() / field_head);
    if (image.damaged())
        return at;
    fields.resize(count);
    for (BandField& field : fields)
        at = transfer_field(image, at, field);
    return at;
}

static void transfer_items(Image& image, std::vector<Kt2DataItem>& items)
{
    std::size_t count = items.size();
    image.value<std::uint16_t>(68, count);
    std::vector<std::byte> bytes(
        std::as_bytes(std::span(items)).begin(), std::as_bytes(std::span(items)).end());
    // The items are stored as they lie in memory, so the layout of Kt2DataItem is part of the file
    // format and can't change without breaking stored modules.
    transfer_bytes(image, module_head, count * sizeof(Kt2DataItem), bytes);
    items.resize(bytes.size() / sizeof(Kt2DataItem));
    std::ranges::copy(bytes, std::as_writable_bytes(std::span(items)).begin());
}

static void transfer_module(Image& image, Module& module)
{
    image.value<std::uint32_t>(0, module.id);
    image.value<std::uint32_t>(8, module.flags);
    image.rect(20, module.designed);
    image.value<std::int16_t>(36, module.first_line);
    image.value<std::int16_t>(38, module.lines);
    transfer_font(image, 40, module.font);
    transfer_items(image, module.items);

    std::size_t record = module.record.size();
    image.value<std::uint16_t>(70, record);
    // When writing, each part goes to the end that the image has by then, so the parts must be
    // stored one after the other, before the total length at 12. A module with a record of 6 bytes
    // and nothing else has its record at 80, its stream, a lone zero, at 86, and a length of 87.
    transfer_bytes(image, image.offset<std::int32_t>(16, image.size()), record, module.record);

    std::size_t fields = module.fields.size();
    image.value<std::int32_t>(52, fields);
    transfer_fields(image, image.offset<std::int32_t>(56, image.size()), fields, module.fields);

    if (!image.reads())
        module.stream += '\0';
    std::size_t stream = module.stream.size();
    image.value<std::int32_t>(64, stream);
    transfer_bytes(image, image.offset<std::int32_t>(60, image.size()), stream, module.stream);
    image.derived<std::int32_t>(12, static_cast<std::int64_t>(image.size()));
}

// Works on a copy, because writing adds a zero to the stream.
std::vector<std::byte> stored_module(Module module)
{
    Image image(module_head);
    transfer_module(image, module);
    return image.take();
}

// Answers its length.
static Result read_module(std::span<const std::byte> stored, Module& module)
{
    const std::int32_t length = stored.size() < module_head ? 0 : load_little<std::int32_t>(&stored[12]);
    if (length < static_cast<std::int32_t>(module_head) || std::cmp_greater(length, stored.size()))
        return bad_argument;
    // The image ends with this module, so that its offsets can't lead into the next one.
    Image image(stored.first(static_cast<std::size_t>(length)));
    transfer_module(image, module);
    return image.damaged() ? bad_argument : length;
}

// Answers how many modules it has.
static std::size_t transfer_head(Image& image, PageLayout& layout)
{
    constexpr std::size_t name_room = 64;
    image.value<std::uint32_t>(0, layout.kind);
    image.value<std::int32_t>(4, layout.version);
    image.closed_text(8, name_room, layout.name);
    image.value<std::int32_t>(84, layout.flags);
    image.value<std::uint32_t>(88, layout.header);
    image.value<std::uint32_t>(92, layout.footer);
    image.value<std::uint32_t>(96, layout.body);
    image.rect(100, layout.designed_body);
    if (layout.kind == PageLayout::own_kind) {
        image.value<std::int16_t>(116, layout.margin);
        image.value<std::int16_t>(120, layout.width);
    }
    image.value<std::int32_t>(128, layout.lines_per_page);
    return image.offset<std::int32_t>(136, layout.modules.size());
}

// The head counts layout.modules, not the codes given here, so there must be as many codes as
// modules, or none where the modules themselves follow, as in layout_block.
std::vector<std::byte> stored_layout(PageLayout layout, const std::vector<Code>& modules)
{
    Image image(layout_head + modules.size() * sizeof(Code));
    transfer_head(image, layout);
    for (std::size_t i = 0; i < modules.size(); ++i)
        image.derived<std::uint32_t>(layout_head + i * sizeof(Code), modules[i]);
    return image.take();
}

std::vector<std::byte> layout_block(PageLayout layout)
{
    std::vector<std::byte> block = stored_layout(layout, {});
    for (Module& module : layout.modules)
        std::ranges::copy(stored_module(std::move(module)), std::back_inserter(block));
    // The total is known only after the last module: two of 87 and 93 bytes make 144 + 180 = 324.
    for (const std::size_t length_at : {72, 76})
        store_little<std::int32_t>(&block[length_at], static_cast<std::int32_t>(block.size()));
    return block;
}

Result read_layout_block(std::span<const std::byte> block, PageLayout& layout)
{
    Image image(block);
    const std::size_t count = transfer_head(image, layout);
    if (image.damaged() || block.size() < layout_head)
        return bad_argument;
    block = block.subspan(layout_head);
    // Expects a layout that has no modules yet, as those would count too. A count that is too high
    // ends in bad_argument when the block runs out.
    while (layout.modules.size() < count) {
        const Result length = read_module(block, layout.modules.emplace_back());
        if (!length.ok())
            return length;
        block = block.subspan(static_cast<std::size_t>(length.code));
    }
    return 0;
}

}

Result PMLoadPageLayout(const SRResFile& file, Code id, printing::PageLayout& loaded)
{
    using namespace printing;
    std::span<const std::byte> stored;
    if (!SRLoadResource(file, layout_resource, static_cast<std::int32_t>(id), stored).ok())
        return not_found;
    PageLayout layout;
    Image image(stored);
    const std::size_t count = transfer_head(image, layout);
    for (std::size_t i = 0; i < count && !image.damaged(); ++i) {
        std::int32_t number = 0;
        image.value<std::int32_t>(layout_head + i * sizeof number, number);
        std::span<const std::byte> module;
        if (!image.damaged() && !SRLoadResource(file, module_resource, number, module).ok())
            return not_found;
        // If no number could be read, module is still empty; read_module refuses it and the loop
        // ends.
        image.require(read_module(module, layout.modules.emplace_back()).ok());
    }
    if (image.damaged())
        return bad_argument;
    PMSetPreferred(layout, same_module, same_module, same_module, layout.flags, layout.designed_body);
    // Assigned only here, so a failure leaves the caller's layout as it was.
    loaded = std::move(layout);
    return 0;
}
