// The graphics driver keeps what it made until the process ends. Were it unloaded before the leak check, this would be
// reported, and nobody could tell where it came from.
#ifdef __SANITIZE_ADDRESS__
extern "C" int dlclose(void*) { return 0; }
// Where the driver's threads keep their data is guessed wrongly, and the leak check would crash on it.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }
#endif
