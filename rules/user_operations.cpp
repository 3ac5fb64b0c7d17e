/*
 * Reads and writes a user's operations as two parallel lists in his record: the code and the
 * rights at the same place belong together. Reading stops at the first code of 0, so a 0 among the
 * codes written would hide those after it.
 */
#include "rules/user_operations.h"

#include <algorithm>

namespace rules {

// The codes lie in one field and their rights in another; a code of 0 ends the list.
static constexpr std::size_t most_operations = TBPU::PUac.length / sizeof(Code);

template <class Byte> static std::span<Byte> entry(const Field& list, std::span<Byte> user, std::size_t n)
{
    // Codes and rights may differ in width, so each field's own length is divided by the number of
    // places.
    const std::size_t length = list.length / most_operations;
    return list.in(user).subspan(n * length, length);
}

std::vector<ListedOperation> listed_operations(RecordView<TBPU::Stored> user)
{
    std::vector<ListedOperation> operations;
    for (std::size_t n = 0; n < most_operations; ++n) {
        const Code code = stored::word(entry(TBPU::PUac, user.bytes(), n));
        if (code == 0)
            break;
        operations.push_back(
            {code, static_cast<std::uint16_t>(stored::word(entry(TBPU::PUri, user.bytes(), n)))});
    }
    return operations;
}

void list_operations(RecordRef<TBPU::Stored> user, std::span<const ListedOperation> operations)
{
    const std::size_t count = std::min(operations.size(), most_operations);
    for (std::size_t n = 0; n < count; ++n) {
        stored::put_word(entry(TBPU::PUac, user.bytes(), n), operations[n].code);
        stored::put_word(entry(TBPU::PUri, user.bytes(), n), operations[n].rights);
    }
    // A full list has no end mark, as reading stops at the last place anyway. Entries behind the
    // mark keep their old bytes.
    if (count < most_operations)
        stored::put_word(entry(TBPU::PUac, user.bytes(), count), 0);
}

}
