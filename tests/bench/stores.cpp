// The program asks for texts by their ids all day long.
#include "kt4/files/named_table.h"
#include "tests/bench/bench.h"

#include <filesystem>
#include <unordered_map>

namespace bench {

static constexpr int entries = 5000;

void measure_stores(Table& table)
{
    const std::string path = std::filesystem::temp_directory_path() / "norvo-bench.store";
    SRResFile file;
    std::unordered_map<std::int32_t, std::string> map;
    ignore(create_store(file, path, id("NORS"), id("VDIC"), store_flag::replace),
        "the measure would show nothing found");
    for (int i = 1; i <= entries; ++i) {
        const std::string text = "Testo numero " + std::to_string(i);
        map[i] = text;
        ignore(SRAddResource(file, id("cstr"), i, std::as_bytes(std::span(text))), "as above");
    }
    table.compare(
        "a text by its id, 5000 in the store",
        [&] {
            for (int i = 1; i <= entries; i += 7) {
                std::span<const std::byte> data;
                keep(SRLoadResource(file, id("cstr"), i, data).code);
                keep(data.size());
            }
        },
        "unordered_map",
        [&] {
            for (int i = 1; i <= entries; i += 7)
                keep(map.find(i)->second.size());
        },
        3);
    ignore(SRCloseResFile(file), "the file goes");
    std::filesystem::remove(path);
}

}
