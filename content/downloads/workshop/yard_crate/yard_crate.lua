YardFile "yard_crate"
