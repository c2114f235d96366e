/*
 * Sends whatever is typed into the input field to the server as it stands, as the "cmdString" of
 * request "3.3"; the exit button closes the view.
 */
#include "game/shops/shop_view.h"

#include "engine/widgets/input.h"
#include "game/link/model.h"

namespace {
class ModelConsole : public Model {
public:
    void run(const std::string& command) { askEach("3.3", Record{{"cmdString", command}}, {}); }
};
} // namespace

ShopView::ShopView(Value given) : BaseView(moduleName, std::move(given)) {
    loadLayout("console");
    setHandle("btnSend", [this] { model<ModelConsole>().run(getWidget<Input>("inputCommand").getText()); });
    setHandle("btnExit", [this] { close(); });
}
