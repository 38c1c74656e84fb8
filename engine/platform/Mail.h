// Sends one mail through the deployment's own server.
#pragma once

#include <string>
#include <vector>

namespace engine {

/// Comes from the deployment's settings; there are no defaults, and the password is never logged.
struct MailServer {
    std::string address;  ///< "smtps://host:465", or "smtp://host:587" which then must offer TLS
    std::string user, password;
};

struct Mail {
    std::string from;
    std::vector<std::string> to;
    std::string subject, html;
    bool isUrgent = false;

    /// Waits until the mail is handed over. An empty answer means success, else it says what went wrong.
    std::string Send(const MailServer& server, int timeLimitSeconds = 20) const;
    std::string AsText() const;  ///< the message as it goes to the server
};

}  // namespace engine
