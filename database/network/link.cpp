/*
 * Carries frames over TLS 1.3, with OpenSSL working on two memory buffers while Link moves the
 * ciphertext through its socket. The server's identity hangs on one file of 32 random bytes:
 * load_server_key makes or reads it and derives the TLS key, the fingerprint and the proof from
 * it. A Link needs its handshake first; then add() gathers frames, flush() encrypts and sends
 * them, and receive() decrypts what arrives. Whenever OpenSSL lacks bytes, feed() sends what is
 * waiting and then reads from the socket, within the caller's deadline.
 */
#include "database/network/link.h"

#include "database/network/codes.h"
#include "database/network/openssl.h"
#include "database/password_check.h"
#include "kt4/base/memory.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <sodium.h>
#include <unistd.h>

namespace database {

static constexpr std::size_t piece_length = 64 * 1024;

// ---- The server's key

using Secret = std::array<std::byte, 32>;

// Whole or not at all, and never readable by others.
static Result make_key_file(const std::string& file)
{
    Secret secret;
    fill_at_random(secret);
    // The temporary file lies in the same directory because link() can't reach across file
    // systems. mkostemp creates it readable and writable by its owner alone.
    std::string beside = file + ".XXXXXX";
    const int made = ::mkostemp(beside.data(), O_CLOEXEC);
    if (made < 0)
        return file_error::write_protected;
    // The bytes must be on the disk before the file gets its real name, or a crash could leave a
    // key file that is empty or cut short.
    const bool safe = ::write(made, secret.data(), secret.size()) == std::ssize(secret) && ::fsync(made) == 0;
    ::close(made);
    // link() never replaces a file. If another process was faster, EEXIST counts as success and
    // its key stays; read_secret then reads that one, so both use the same key.
    const bool placed = safe && (::link(beside.c_str(), file.c_str()) == 0 || errno == EEXIST);
    ::unlink(beside.c_str());
    return placed ? 0 : file_error::input_output;
}

static Result read_secret(const std::string& file, Secret& secret)
{
    if (std::error_code unknown; !std::filesystem::exists(file, unknown))
        if (const Result made = make_key_file(file); !made.ok())
            return made;
    std::ifstream stored(file, std::ios::binary);
    return stored.read(reinterpret_cast<char*>(secret.data()), std::ssize(secret)) ? 0
                                                                                   : file_error::end_of_file;
}

static OwnProof proof_of(const Secret& secret)
{
    static constexpr std::string_view purpose = "Norvo: of this account";
    OwnProof proof;
    // A hash keyed with the secret: whoever can read the key file arrives at the same proof, while
    // the proof doesn't give the secret away. Another `purpose` would give another proof from the
    // same file.
    crypto_generichash(reinterpret_cast<unsigned char*>(proof.data()), proof.size(),
        reinterpret_cast<const unsigned char*>(purpose.data()), purpose.size(),
        reinterpret_cast<const unsigned char*>(secret.data()), secret.size());
    return proof;
}

static std::string fingerprint_of(const X509* certificate)
{
    constexpr std::size_t groups = 8;
    std::array<unsigned char, EVP_MAX_MD_SIZE> digest {};
    // The digest covers the public key alone. load_server_key makes a new certificate each time,
    // yet the fingerprint stays the same as long as the key file does.
    if (!certificate
        || !openssl()->X509_pubkey_digest(certificate, openssl()->EVP_sha256(), digest.data(), nullptr))
        return {};
    std::string text;
    for (std::size_t i = 0; i < groups; ++i) {
        char group[8];
        // Two bytes make a group, so 0A and FF become " 0AFF"; eight groups show the first 16 of
        // the digest's 32 bytes. The first blank is cut off at the end.
        std::snprintf(group, sizeof group, " %02X%02X", digest[2 * i], digest[2 * i + 1]);
        text += group;
    }
    return text.substr(1);
}

static std::shared_ptr<SSL_CTX> new_context(const OpenSSL& ssl)
{
    std::shared_ptr<SSL_CTX> context(ssl.SSL_CTX_new(ssl.TLS_method()), ssl.SSL_CTX_free);
    // Session tickets would be sent by the server after the handshake; with none, each connection
    // makes a full handshake.
    const bool ready = context
        && ssl.SSL_CTX_ctrl(context.get(), SSL_CTRL_SET_MIN_PROTO_VERSION, TLS1_3_VERSION, nullptr)
        && ssl.SSL_CTX_set_num_tickets(context.get(), 0);
    return ready ? context : nullptr;
}

// TLS wants the key inside a certificate; nobody looks at the rest of it.
static bool certify(const OpenSSL& ssl, X509* certificate, EVP_PKEY* key)
{
    constexpr long a_year = 365L * 24 * 60 * 60;
    X509_NAME* const name = ssl.X509_get_subject_name(certificate);
    // The certificate signs itself, so issuer and subject are one name, and the name must be
    // filled in before it is copied as issuer. Signing comes last because it covers all the rest;
    // Ed25519 takes no separate digest, hence the null.
    return ssl.ASN1_INTEGER_set(ssl.X509_get_serialNumber(certificate), 1)
        && ssl.X509_gmtime_adj(ssl.X509_getm_notBefore(certificate), 0)
        && ssl.X509_gmtime_adj(ssl.X509_getm_notAfter(certificate), a_year)
        && ssl.X509_NAME_add_entry_by_txt(
            name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("Norvo"), -1, -1, 0)
        && ssl.X509_set_issuer_name(certificate, name) && ssl.X509_set_pubkey(certificate, key)
        && ssl.X509_sign(certificate, key, nullptr);
}

Result load_server_key(const std::string& file, ServerKey& loaded)
{
    if (!openssl())
        return code::no_encryption;
    Secret secret;
    if (const Result read = read_secret(file, secret); !read.ok())
        return read;
    const OpenSSL& ssl = *openssl();
    // Any 32 bytes are a valid Ed25519 private key, so the file's content is used as it is.
    const std::shared_ptr<EVP_PKEY> key(
        ssl.EVP_PKEY_new_raw_private_key(
            EVP_PKEY_ED25519, nullptr, reinterpret_cast<const unsigned char*>(secret.data()), secret.size()),
        ssl.EVP_PKEY_free);
    const std::shared_ptr<X509> certificate(ssl.X509_new(), ssl.X509_free);
    const auto context = new_context(ssl);
    if (!key || !certificate || !context || !certify(ssl, certificate.get(), key.get())
        || !ssl.SSL_CTX_use_certificate(context.get(), certificate.get())
        || !ssl.SSL_CTX_use_PrivateKey(context.get(), key.get()))
        return code::no_encryption;
    loaded = {context, fingerprint_of(ssl.SSL_CTX_get0_certificate(context.get())), proof_of(secret)};
    return 0;
}

// ---- OpenSSL ciphers from memory to memory; the socket is ours alone

Link::Link(Socket connected)
    : socket(std::move(connected))
{
}

Link::~Link()
{
    if (tls)
        openssl()->SSL_free(tls);
}

bool Link::send_ciphered(Deadline deadline)
{
    std::array<std::byte, piece_length> piece;
    // BIO_read gives zero or less once the buffer is empty, which ends the loop.
    for (int length = 0; (length = openssl()->BIO_read(leaving, piece.data(), piece_length)) > 0;)
        if (!socket.send(std::span(piece).first(static_cast<std::size_t>(length)), deadline))
            return false;
    return true;
}

// After a call that didn't succeed: true when it only lacked bytes, and some have come.
bool Link::feed(int result, Deadline deadline)
{
    // SSL_get_error must come before any other call on `tls`. The flush comes before the wait: if
    // our own bytes stayed here, both ends could wait for each other.
    if (openssl()->SSL_get_error(tls, result) != SSL_ERROR_WANT_READ || !flush(deadline))
        return false;
    std::array<std::byte, piece_length> piece;
    const int length = static_cast<int>(socket.receive(piece, deadline));
    // The deadline is checked even when bytes have come, so a peer that sends them one by one
    // can't stretch it.
    return length > 0 && std::chrono::steady_clock::now() <= deadline
        && openssl()->BIO_write(arriving, piece.data(), length) == length;
}

bool Link::begin(SSL_CTX* context, void (*take_role)(SSL*), Deadline deadline)
{
    const OpenSSL& ssl = *openssl();
    // SSL_get_error also looks at this thread's error queue; an old entry there would pass for a
    // failure of this link.
    ssl.ERR_clear_error();
    if (tls = ssl.SSL_new(context); !tls)
        return false;
    arriving = ssl.BIO_new(ssl.BIO_s_mem());
    leaving = ssl.BIO_new(ssl.BIO_s_mem());
    // Handed over before the null test, so that SSL_free releases a buffer even if the other
    // couldn't be made.
    ssl.SSL_set_bio(tls, arriving, leaving);
    if (!arriving || !leaving)
        return false;
    take_role(tls);
    for (int result = 0; (result = ssl.SSL_do_handshake(tls)) != 1;)
        if (!feed(result, deadline))
            return false;
    // The handshake can end with bytes of ours still in `leaving`; the other end waits for them.
    return send_ciphered(deadline);
}

bool Link::begin_as_server(const ServerKey& key, Deadline deadline)
{
    return begin(key.context.get(), openssl()->SSL_set_accept_state, deadline);
}

Result Link::begin_as_client(std::string& fingerprint, Deadline deadline)
{
    // May go at the end of this method, since SSL_new takes its own reference to the context.
    const auto context = openssl() ? new_context(*openssl()) : nullptr;
    if (!context)
        return code::no_encryption;
    if (!begin(context.get(), openssl()->SSL_set_connect_state, deadline))
        return code::server_silent;
    // Only reported here; whether it is the right server is for the caller to judge.
    fingerprint = fingerprint_of(openssl()->SSL_get0_peer_certificate(tls));
    return fingerprint.empty() ? code::server_silent : 0;
}

// ---- Frames

void Link::add(std::span<const std::byte> frame)
{
    std::byte length[4];
    // The length goes low byte first: 300 becomes 2C 01 00 00. An empty frame is four zero bytes.
    store_little<std::uint32_t>(length, static_cast<std::uint32_t>(frame.size()));
    gathered.insert(gathered.end(), std::begin(length), std::end(length));
    gathered.insert(gathered.end(), frame.begin(), frame.end());
}

bool Link::flush(Deadline deadline)
{
    const std::vector<std::byte> frames = std::exchange(gathered, {});
    // SSL_write isn't called with nothing to write, but ciphertext from the handshake may still
    // have to leave.
    return (frames.empty() || openssl()->SSL_write(tls, frames.data(), static_cast<int>(frames.size())) > 0)
        && send_ciphered(deadline);
}

bool Link::read(std::span<std::byte> room, Deadline deadline)
{
    while (!room.empty()) {
        const int result = openssl()->SSL_read(tls, room.data(), static_cast<int>(room.size()));
        if (result > 0)
            room = room.subspan(static_cast<std::size_t>(result));
        else if (!feed(result, deadline))
            return false;
    }
    return true;
}

// Memory is taken as the bytes come, not as they are announced.
bool Link::receive(std::vector<std::byte>& frame, std::size_t longest, Deadline deadline)
{
    std::byte announced[4];
    // As long as decrypted bytes are at hand receive() needn't wait and so wouldn't flush; above
    // 256 KiB the gathered frames are sent regardless.
    if ((gathered.size() > 4 * piece_length && !flush(deadline)) || !read(announced, deadline))
        return false;
    const std::size_t length = load_little<std::uint32_t>(announced);
    if (length > longest)
        return false;
    for (frame.clear(); frame.size() < length;) {
        const std::size_t start = frame.size();
        // A frame of 150000 bytes grows to 65536, then 131072, then 150000, each step only after
        // the one before has been filled.
        frame.resize(std::min(length, start + piece_length));
        if (!read(std::span(frame).subspan(start), deadline))
            return false;
    }
    return true;
}

}
