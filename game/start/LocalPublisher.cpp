#include "game/start/LocalPublisher.h"

#include <sys/stat.h>

#include <cstdlib>

#include "engine/assets/Json.h"
#include "engine/base/Text.h"
#include "engine/platform/Files.h"
#include "engine/scene/SceneObject.h"
#include "game/core/Game.h"
#include "game/core/SceneHost.h"
#include "game/services/Vex_CrashEntry.h"
#include "game/services/Vexholm_SDK_Entry.h"

namespace {

class Services final : public ForeignClass {
public:
    explicit Services(Value account) : account(std::move(account)) {}

    Value Call(const std::string& method, const std::vector<Value>&) override {
        const Container& fields = WantMap(account);
        std::string user = fields.Find("token").As<std::string>() ? *fields.Find("token").As<std::string>() : "";
        user += "|" + WriteJson(fields.Find("user"));
        if (method == "Vexholm_Login") Answer("LoginSuccess", user);
        if (method == "Vexholm_Logout") Answer("LogoutSuccess", "");
        // In the user centre another account can be chosen, too.
        if (method == "Vexholm_SwitchAccount" || method == "GoUserCenter") Answer("SwitchingAccount", "1|" + user);
        if (method == "GetAcountEable") return WriteJson(fields.Find("functions"));
        return {};
    }

private:
    static void Answer(std::string method, std::string text) {
        SceneHost::Instance()->StartRoutine([](std::string method, std::string text) -> Routine {
            co_await NextFrame();
            const Value argument = text;
            if (auto object = SceneObject::Find(Vexholm_SDK_Entry::channelObjName))
                object->SendMessage(method, {&argument, 1});
        }(std::move(method), std::move(text)));
    }
    Value account;
};

class Reports final : public ForeignClass {
public:
    Value Call(const std::string& method, const std::vector<Value>& arguments) override {
        const std::string file = Files::DataFolder() + "/CrashReports.txt";
        constexpr int64_t longest = 1 << 20;
        if (method != Vex_CrashEntry_Android::crashSendMethod || Files::Size(file) > longest) return {};
        std::vector<std::string> texts;
        for (const Value& argument : arguments)
            if (auto* text = argument.As<std::string>()) texts.push_back(*text);
        Files::Append(file, Join(texts, "\n") + "\n---\n");
        return {};
    }
};

}  // namespace

bool LocalPublisher::Start() {
    const char* file = std::getenv("PUBLISHER_ACCOUNT");
    if (!file) return false;
    struct stat status {};
    auto text = Files::Read(file);
    if (!text || stat(file, &status) != 0 || (status.st_mode & 077)) {
        Log::TellPlayer(std::string(file) + " must be there, and readable by its owner only");
        return false;
    }
    ForeignClass::find = [account = ParseJson(*text)](const std::string& name) -> std::shared_ptr<ForeignClass> {
        if (name == Vexholm_SDK_Entry::className) return std::make_shared<Services>(account);
        if (name == Vex_CrashEntry_Android::GAME_AGENT_CLASS) return std::make_shared<Reports>();
        return nullptr;
    };
    return true;
}
