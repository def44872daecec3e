YardFile "yard_sun"
