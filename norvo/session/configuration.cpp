/*
 * Holds the program's configuration as one block of bytes, conf_pgm, in which settings and options
 * are found by their offsets. init_confpgm fills it from veltosrb, restore_confpgm from a settings
 * file, and save_confpgm writes it out whole. Loading doesn't check the values;
 * velto_sa_validate_conf_pgm does that as a separate step. The two convert functions cut out the
 * parts that the database gets.
 */
#include "norvo/session/configuration.h"

#include "kt4/base/memory.h"
#include "kt4/files/preferences.h"
#include "norvo/session/program_options.h"
#include "norvo/session/session.h"

#include <algorithm>

namespace norvo {

std::array<std::byte, configuration_length> conf_pgm {};

static constexpr Code record_type = id("CPGM");
static constexpr std::int32_t present_version = 0x10003;
static constexpr std::int32_t short_version = 0x10001;  // its record ended after 130 bytes

static stored::Place place_of(const Field& word)
{
    return word.in(stored::Place(conf_pgm));
}

std::int32_t configured(const Setting& setting)
{
    return stored::number(place_of(setting));
}

void configure(const Setting& setting, std::int32_t value)
{
    stored::put_word(place_of(setting), static_cast<std::uint32_t>(value));
}

bool is_on(const ProgramOption& option)
{
    // One set bit of the mask is enough for yes, while turn changes all of its bits.
    return stored::word(place_of(option.word)) & option.mask;
}

void turn(const ProgramOption& option, bool on)
{
    stored::put_bits(place_of(option.word), option.mask, on);
}

// ---- Ranges

namespace {

// Offset and length are bytes within conf_pgm; least and most are themselves still allowed.
struct Range {
    std::uint16_t offset;
    std::uint16_t length;
    std::int32_t least;
    std::int32_t most;
    std::int32_t instead;
};

constexpr Range ranges[] = {
    {92, 2, 1, 128, 16},
    {94, 2, 1, 30000, 5},
    {96, 2, 40, 30000, 200},
    {98, 2, 10, 30000, 40},
    {100, 2, 40, 30000, 10},
    {102, 2, 4, 1024, 32},
    {104, 2, 1, 512, 3},
    {106, 2, 4, 8192, 12},
    {118, 2, 1, 30000, 4},
    {120, 2, 1, 30000, 19},
    {122, 2, 1, 30000, 8},
    {124, 2, 1, 30000, 10},
    {130, 4, 0, 30000, 25},
    {134, 4, 30720, 10485760, 307200},
    {138, 2, 8, 30000, 8},
    {140, 4, 4096, 102400, 4096},
    {144, 4, 400, 100000, 2000},
    {148, 4, 100, 1048576, 2000},
    {152, 2, 1, 30000, 20},
    {154, 2, 1, 30000, 180},
    {156, 4, 10, 102400, 100},
    {160, 2, 1, 1000, 10},
    {162, 2, 1, 30000, 5},
};

}

void velto_sa_validate_conf_pgm()
{
    for (const Range& range : ranges) {
        const Setting setting {{0, range.offset, range.length, item_type::integer}};
        // A value outside is not moved to the nearer limit but replaced: at offset 104, 512 stays,
        // while 0 and 600 both become 3.
        if (const std::int32_t value = configured(setting); value < range.least || value > range.most)
            configure(setting, range.instead);
    }
}

// ---- Keeping it

static std::span<const std::byte> stored_record(const SRResFile& file)
{
    std::span<const std::byte> stored;
    ignore(SRLoadResource(file, record_type, 1, stored), "none is as good as an empty one");
    // Cutting the record to the length of conf_pgm keeps the callers' copies from running past its
    // end. The span owns no bytes, so it is to be used while the resource is still loaded.
    return stored.first(std::min(stored.size(), configuration_length));
}

void init_confpgm()
{
    // Cleared first, so that after a shorter record the rest is 0 and not what stood there before.
    conf_pgm.fill(std::byte {});
    std::ranges::copy(stored_record(veltosrb), conf_pgm.begin());
}

Result save_confpgm(SRResFile& settings)
{
    return SR_write_res_in_generic_prefs(settings, record_type, 1, conf_pgm);
}

Result restore_confpgm(const SRResFile& settings)
{
    const auto stored = stored_record(settings);
    // A record too short to hold a version gets 0, which matches neither known version.
    const auto version = stored.size() < 4 ? 0 : load_little<std::int32_t>(stored.data());
    if (version == present_version) {
        conf_pgm.fill(std::byte {});
        std::ranges::copy(stored, conf_pgm.begin());
        return 0;
    }
    constexpr std::size_t kept = 128;
    constexpr std::size_t begun_anew = 130;
    constexpr std::size_t end = 164;
    // Up to here conf_pgm is untouched, so a refused record leaves the present configuration in
    // force.
    if (version != short_version || stored.size() < kept)
        return not_found;
    // A short record is completed from the program's own: bytes 0 to 127 come from the settings,
    // 128 and 129 become 0, 130 to 163 stay as init_confpgm loaded them, and the rest becomes 0.
    // init_confpgm must come first, since it overwrites everything.
    init_confpgm();
    std::ranges::copy(stored.first(kept), conf_pgm.begin());
    std::fill(conf_pgm.begin() + kept, conf_pgm.begin() + begun_anew, std::byte {});
    std::fill(conf_pgm.begin() + end, conf_pgm.end(), std::byte {});
    // The copied bytes brought the short version's number with them.
    configure(configuration::version, present_version);
    return 0;
}

// ---- For the database: pieces of the record, one after the other

namespace {

struct Piece {
    std::uint16_t offset;
    std::uint16_t length;
};

// The pieces follow each other without gaps, so their order and lengths alone fix where a value
// lands.
std::vector<std::byte> gathered(std::span<const Piece> pieces)
{
    std::vector<std::byte> record;
    for (const Piece& piece : pieces)
        record.insert(
            record.end(), conf_pgm.begin() + piece.offset, conf_pgm.begin() + piece.offset + piece.length);
    return record;
}

}

std::vector<std::byte> convert_CPGMtoCLCP()
{
    // These make 36 bytes; the word from offset 112, for example, lands at 6.
    static constexpr Piece pieces[]
        = {{0, 4}, {84, 2}, {112, 2}, {120, 6}, {130, 10}, {152, 4}, {184, 4}, {196, 4}};
    return gathered(pieces);
}

std::vector<std::byte> convert_CPGMtoSRCP()
{
    static constexpr Piece pieces[] = {{0, 4}, {58, 4}, {84, 2}, {88, 76}, {178, 12}, {196, 4}, {328, 1090}};
    std::vector<std::byte> record = gathered(pieces);
    // The pieces make 1192 bytes; with 8 zero bytes the last word, from 1426 and 1427, lands at
    // 1200, and the record is 1202 long.
    record.resize(record.size() + 8);  // unused
    record.insert(record.end(), &conf_pgm[1426], &conf_pgm[1428]);
    return record;
}

}
