#pragma once

#include <cstdint>
#include <functional>
#include <string>

struct ClientAccount {
    std::string number = "+99100001";
    std::string userId = "user-1";
    std::string name = "Olivia";
    std::string corpId = "corp-1";
    std::string region = "region-1";
    uint32_t mediaEngine = 1;  ///< 1 or 5
    std::string proxy = {};    ///< the proxy's host, if there is one
    std::string proxyPassword = {};
    uint32_t proxyPort = 0;
    std::string proxyUserName = {};
    std::string localIps = "192.0.2.10;198.51.100.10";  ///< this computer's addresses, separated by ";"
    std::string deviceId = "device-1";                  ///< any text that names this computer
    /// Whether this account was the last one that was logged in on this computer, and has not logged out.
    /// Then the user sees the past conferences also while the service does not answer.
    bool isKnownHere = false;
};

/// The login of a small client. The library leaves the login to the application: this class reports the
/// user's account, and does what the library asks for, also for users without an account. Its servers are
/// those of the simulated world.
///
/// There can be one object at a time, while the library runs. Any thread.
class ClientLogin {
public:
    explicit ClientLogin(ClientAccount account = {});
    ~ClientLogin();
    ClientLogin(const ClientLogin&) = delete;
    ClientLogin& operator=(const ClientLogin&) = delete;

    /// Joins that were started earlier go on when the servers have answered. Then `tell` gets the result, on
    /// a thread of the login: 0, or why the servers have refused the account. After a refusal, the login is
    /// not tried again by itself. If a later renewal has another result, `tell` gets that as well: the
    /// password may have changed. It gets SDKERR_NOT_LOGGED_IN when the servers have ended the login, for
    /// example because the user has logged in on another computer. Ask the user before you log in again.
    ///
    /// During a conference that needs another user's login, such as a guest's, it waits until the user has
    /// left. During a conference of another company, the account logs in there, and `tell` gets the result of
    /// the account's own servers after the conference.
    void LogIn(std::function<void(uint32_t result)> tell = {});
    /// For a new password, or another network of this computer. Later logins use these values.
    void SetAccount(ClientAccount account);
    void LogOut();

private:
    static void OnLoginEvent(unsigned int event, int param1, int param2, void* record, int length);
};
