package az.tarquen.crashlog

import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import java.io.File
import java.util.Date

/** Keeps what ended the app in a file, so that the log screen can show it after the next start. */
class CrashLogModule : Module() {
  private val file: File
    get() = File(requireNotNull(appContext.reactContext).filesDir, "crash.log")

  override fun definition() = ModuleDefinition {
    Name("CrashLog")

    OnCreate {
      val next = Thread.getDefaultUncaughtExceptionHandler()
      val log = file
      Thread.setDefaultUncaughtExceptionHandler { thread, error ->
        runCatching {
          if (log.length() > 200_000) log.delete()
          log.appendText("${Date()} ${thread.name}\n${error.stackTraceToString()}\n")
        }
        next?.uncaughtException(thread, error)
      }
    }

    AsyncFunction<String>("getLog") {
      return@AsyncFunction if (file.exists()) file.readText() else ""
    }

    AsyncFunction<String>("getLogPath") {
      return@AsyncFunction file.path
    }

    AsyncFunction<Boolean>("clearLog") {
      return@AsyncFunction file.delete()
    }
  }
}
