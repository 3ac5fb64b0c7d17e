/*
 * Loads libssl by its version number on first use and answers null unless is_whole holds.
 */
#include "database/network/openssl.h"

#include <string>

namespace database {

OpenSSL::OpenSSL()
    : SharedLibrary(("libssl.so." + std::to_string(OPENSSL_SHLIB_VERSION)).c_str())
{
}

const OpenSSL* openssl()
{
    static const OpenSSL calls;
    return calls.is_whole() ? &calls : nullptr;
}

}
