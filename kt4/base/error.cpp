#include "kt4/base/error.h"

#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <new>

static ErrorReporter error_reporter = nullptr;

static constexpr std::size_t pillow_size = 50'000;
static std::unique_ptr<std::byte[]> kt2errpillow;
static bool kt2haspillow = false;

static constexpr std::int32_t package_bits = 0x7F800000;

static constexpr std::string_view package_names[] = {"Local OS", "Kt2 General", "Check Package",
    "ComSpan Package", "File Index Package", "File Access Package", "Small DB Package",
    "Network Layer Package", "QNet Package", "Lock Manager Package", "Thread Package"};

std::int32_t code_from_errno(int error)
{
    switch (error) {
    case ENOENT:
    case ENOTDIR:
        return file_error::not_found;
    case EEXIST:
    case ENOTEMPTY:
        return file_error::exists;
    case ENOSPC:
    case EDQUOT:
    case EFBIG:
        return file_error::disk_full;
    case EACCES:
    case EPERM:
    case EROFS:
        return file_error::write_protected;
    case EBUSY:
    case ETXTBSY:
        return file_error::busy;
    case EMFILE:
    case ENFILE:
        return file_error::too_many_open;
    case ENAMETOOLONG:
        return file_error::bad_name;
    case EWOULDBLOCK:
        return -35;
    case ECONNRESET:
        return -54;
    case EINTR:
        return -4;
    case ENOMEM:
        return out_of_memory;
    default:
        return file_error::input_output;
    }
}

std::int32_t Kt2NormalizeError(
    std::int32_t code, std::int32_t* local, std::int32_t* package, std::string* name)
{
    std::int32_t local_code = code;
    std::int32_t bits = 0;
    std::string_view package_name;
    if (code < 0) {
        local_code = code | package_bits;
        bits = code & package_bits;
        const std::size_t index = 255 - (bits >> 23);
        package_name = index < std::size(package_names) ? package_names[index] : "??";
    }
    if (local)
        *local = local_code;
    if (package)
        *package = bits;
    if (name)
        *name = package_name;
    return local_code;
}

void install_error_reporter(ErrorReporter reporter)
{
    error_reporter = reporter;
}

void Kt2ErrInit()
{
    if (!kt2errpillow)
        kt2errpillow.reset(new (std::nothrow) std::byte[pillow_size]);
}

void Kt2StartError()
{
    if (!kt2errpillow)
        return;
    kt2errpillow.reset();
    kt2haspillow = true;
}

void Kt2EndError()
{
    if (!kt2haspillow)
        return;
    Kt2ErrInit();
    kt2haspillow = !kt2errpillow;
}

void Kt2Err(std::int32_t code, Code context, std::string_view text, int flags)
{
    if (error_reporter) {
        struct Report {
            Report() { Kt2StartError(); }
            ~Report() { Kt2EndError(); }
        } const report;
        error_reporter(code, context, text, flags);
    } else {
        std::string package;
        const std::int32_t local = Kt2NormalizeError(code, nullptr, nullptr, &package);
        std::fprintf(stderr, "Errore: %d / %s (%s) %.*s\n", local, code_text(context).c_str(),
            package.c_str(), static_cast<int>(text.size()), text.data());
    }
    if (flags & 1)
        Kt2FatalExit(code, static_cast<std::int32_t>(context));
}

int Kt2ToolErr(int status, int flags)
{
    std::printf("Tool Error: %d\n", status);
    if (flags & 1)
        std::exit(status);
    return 0;
}
