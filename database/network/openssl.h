// The calls of OpenSSL that a link needs. The library is loaded when the first link is made: who works alone
// doesn't pay for it at every start.
#pragma once

#include "kt4/base/shared_library.h"

#include <openssl/err.h>
#include <openssl/ssl.h>

namespace database {

// clang-format off
#define NORVO_OPENSSL_CALLS(CALL)                                                                             \
    CALL(ASN1_INTEGER_set) CALL(BIO_new) CALL(BIO_read) CALL(BIO_s_mem) CALL(BIO_write) CALL(ERR_clear_error) \
    CALL(EVP_PKEY_free) CALL(EVP_PKEY_new_raw_private_key) CALL(EVP_sha256)                                   \
    CALL(SSL_CTX_ctrl) CALL(SSL_CTX_free) CALL(SSL_CTX_get0_certificate) CALL(SSL_CTX_new)                    \
    CALL(SSL_CTX_set_num_tickets) CALL(SSL_CTX_use_PrivateKey) CALL(SSL_CTX_use_certificate)                  \
    CALL(SSL_do_handshake) CALL(SSL_free) CALL(SSL_get0_peer_certificate) CALL(SSL_get_error) CALL(SSL_new)   \
    CALL(SSL_read) CALL(SSL_set_accept_state) CALL(SSL_set_bio) CALL(SSL_set_connect_state) CALL(SSL_write)   \
    CALL(TLS_method) CALL(X509_NAME_add_entry_by_txt) CALL(X509_free) CALL(X509_get_serialNumber)             \
    CALL(X509_get_subject_name) CALL(X509_getm_notAfter) CALL(X509_getm_notBefore) CALL(X509_gmtime_adj)      \
    CALL(X509_new) CALL(X509_pubkey_digest) CALL(X509_set_issuer_name) CALL(X509_set_pubkey) CALL(X509_sign)
// clang-format on

struct OpenSSL : SharedLibrary {
    OpenSSL();
    NORVO_OPENSSL_CALLS(LIBRARY_CALL)
};

const OpenSSL* openssl();  // null when it isn't installed

}
