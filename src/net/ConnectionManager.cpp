/*
 * Holds the login's manager and the further connections in shared state that lasts until
 * dispose(). setManager() must come before anything that uses the main connection or creates
 * another one, otherwise that call throws.
 */
#include "net/ConnectionManager.h"

#include "base/maps.h"

#include <map>
#include <stdexcept>

namespace {

std::shared_ptr<IConnectionManager> current;
std::map<std::string, std::shared_ptr<Connection>> furtherConnections;  // by their names, such as "chat"

IConnectionManager& managerOrThrow() {
    if (!current) throw std::logic_error("no connection: nobody is logging in");
    return *current;
}

}  // namespace

void ConnectionManager::setManager(std::shared_ptr<IConnectionManager> manager) { current = std::move(manager); }

std::shared_ptr<IConnectionManager> ConnectionManager::getManager() { return current; }

Connection& ConnectionManager::getConnection() { return managerOrThrow().getMainConnection(); }

Connection& ConnectionManager::getConnection(const std::string& id) {
    // A known name is returned even without a manager.
    if (Connection* known = findConnection(id)) return *known;
    std::shared_ptr<Connection> created = managerOrThrow().getConnection();
    // Stored only after the creation, so an exception leaves no empty entry behind.
    furtherConnections[id] = created;
    return *created;
}

Connection* ConnectionManager::findConnection(const std::string& id) { return valueIn(furtherConnections, id).get(); }

void ConnectionManager::dispose() {
    for (auto& [id, connection] : furtherConnections) connection->close();
    // This needs the manager, so current is reset last.
    if (current) current->getMainConnection().close();
    furtherConnections.clear();
    current.reset();
}
